/*
 * Draws a 3D model between two flat layers and checks when models leave their slots. The fixture
 * loads a background model first, and its draw method then builds the frame from back to front,
 * with a flush closing each layer. Deleting only marks an object, which stays usable until the
 * marked ones are released.
 */
#include "render/models.h"

#include <gtest/gtest.h>

#include "render/model_layers.h"
#include "render/shapes.h"
#include "runtime/scene.h"
#include "state/model_slots.h"
#include "support/screen.h"

using namespace seirinki;
using rt::Rgba8;

namespace {

constexpr int kBackground = model_slot::background;
constexpr Rgba8 kRed{255, 0, 0, 255}, kBlue{0, 0, 255, 255}, kGreen{0, 255, 0, 255};

/// A blue background, the model of a battle's stage over it, and a red corner over both.
struct BattleModels : testing::Test, RenderedGame {
    BattleModels() { model_data_read(app, kBackground, "bg_map/btbg00"); }

    rt::Image draw(bool with_model) {
        fillRectRGB(app, 0, 0, 1136, 640, 0xff0000ffu);
        req_flush(app, false, 0);
        g3d_req_init(app, false);
        draw3d_camera(app, {0, 11.9f, 46.3f}, rt::quat_of_euler({18, 180, 0}), 6);
        if (with_model) g3d_req(app, kBackground);
        // The flush is forced because without a model there is no request in this layer, and an
        // unforced flush would then not move on. The red square would lose its own layer.
        req_flush(app, true, 0);
        g2d_req_init(app, 1, -1);
        fillRectRGB(app, 0, 0, 50, 50, 0xffff0000u);
        return render_frame();
    }
};

}  // namespace

TEST_F(BattleModels, AreDrawnBetweenTwoLayers) {
    // A plain green tint lets the model be told apart from the blue behind it by an exact colour.
    g3d_col_set(app, kBackground, {0, 1, 0, 1});
    const rt::Image seen = draw(true);
    EXPECT_EQ(seen.at(500, 300), kGreen);
    EXPECT_EQ(seen.at(10, 10), kRed);
    g3d_del_req(app, kBackground);
    EXPECT_EQ(draw(false).at(500, 300), kBlue);
}

TEST_F(BattleModels, MarkedOnesAreRemovedWhenThePassBegins) {
    deleteSceneObjectRec(app, kBackground);
    EXPECT_TRUE(model_object(app, kBackground));
    release_marked_objects(app);
    EXPECT_FALSE(model_object(app, kBackground));
    EXPECT_FALSE(sys.gsys.isCobj3dLoad[kBackground]);

    model_data_read(app, kBackground, "bg_map/btbg01");
    deleteSceneObjectRec(app, kBackground);
    // Only the previous model was marked for removal, not this one.
    model_data_read(app, kBackground, "bg_map/btbg02");
    release_marked_objects(app);
    EXPECT_TRUE(model_object(app, kBackground));
}

TEST_F(BattleModels, EmptySlotsIgnoreAllCalls) {
    // No such model exists, so slot 3 stays empty, and the calls below must accept it as well as
    // numbers like -1.
    model_data_read(app, 3, "chr/nobody");
    for (const int slot : {-1, 3, 69, 200}) {
        M_postTranslate2(app, slot, 1, 2, 3);
        g3d_req(app, slot);
        g3d_col_set(app, slot, {1, 0, 0, 1});
        makeTexture_png_sub(app, slot, 108, "mon/texture/mon04p1");
        deleteSceneObjectRec(app, slot);
        EXPECT_FALSE(ObjBoneTransGet(app, slot, "body"));
    }
    EXPECT_EQ(sys.g3d_req_cnt, 0);
}

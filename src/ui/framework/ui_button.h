#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/ui/text.h"
#include "ui/framework/press_animation.h"
#include "ui/framework/selectable.h"

namespace seirinki::XdGUI {

using rt::ui::SpritePtr;

/// The elements that a button has besides its main image.
struct UiButtonMode {
    bool isBtnText = true;    ///< captions: "TEXT1" (the first text found), "TEXT2" and "TEXT3"
    bool isEmojiBtn = false;  ///< an image named "emoji" as the caption
    bool isLockBace = false;  ///< a cursor "CursorSA_L" that is shown while the button is locked
};

/// A button of a screen's template. Its elements are among its direct children. The first child
/// with an image is the button's main image. The children "icon", "emoji", "TEXT2", "TEXT3",
/// "CursorSA", "CursorSA_S" and a counter "count" are optional. A greyed-out button still handles
/// taps: the screen decides what they do.
class UiButton : public ISelectable {
  public:
    UiButton(GameLib& app, rt::Object& object, int id, UiButtonMode mode = {});

    rt::Object* Root() const override { return root_.get(); }
    int IdSub = 0;

    // The elements of the button. Each may be missing.
    Handle<rt::ui::Text> Text, Text2, Text3;
    Handle<rt::ui::Image> ActImage, IconImg, TextImg, CursorImg;
    Handle<rt::Object> CursorObj, CursorLockObj, CursorSelectObj;
    SelectableCursor CursorSelect;

    void SetActive(bool active);
    void SetText(std::string_view text);
    void SetFontSize(float size);
    void SetFontAlignment(rt::AlignX x, rt::AlignY y);
    void MoveTextPosY(float moveY);
    void SetIconImg(int index);  ///< an image of the sheet set_011
    void SetIconImg(SpritePtr sprite);
    void SetIconImgActive(bool active);
    void SetTextImg(int index);  ///< an image of the sheet set_020
    void SetTextImg(SpritePtr sprite);
    void SetTextImgActive(bool active);
    void SetSkillLearningNumText(std::string_view text);
    void SetSkillLearningMaxText(std::string_view text);

    // The look with and without the focus. While it has the focus, a button with a second caption
    // shows that caption instead of the first.
    void SetSelected(bool selected) override { SetSelected(selected, false); }
    void SetSelected(bool selected, bool isTextActiveOnly);
    bool IsMarked() const override { return !IsSelected && CursorObj && CursorObj->active(); }
    void SetCursor(bool active, bool isNonTextChg = false);
    void SetCursorLock(bool active);
    void SetSelectMode(bool active);
    void SetActiveText(bool active);
    /// Makes the cursor pulse. Call once per frame.
    void Run();

    void SetInteractable(bool active, bool isCursor = true);
    void SetGrayDown(bool isGray, bool isCursor = true) { SetInteractable(!isGray, isCursor); }

    // Taps
    void SetOnClickListener(std::function<void(int)> action);
    void SetOnClickListener(std::function<void(int, int)> action);
    void ClearOnClickListener();
    void SetOnClick();

    /// Whether a button that is held down repeats its action in this frame. The intervals between
    /// repeats get shorter and shorter. Call once per frame.
    bool IsButtonPressed();
    /// Whether `IsButtonPressed` has already returned true for this press. If so, releasing the
    /// button must not trigger the action again. Otherwise a slightly longer press would count
    /// twice.
    bool has_repeated() const { return m_ButtonPushCount > 0; }
    void ButtonPressedCounterClear();
    void SetPushAnimeOn();
    void SetPushAnimeOff();

  protected:
    GameLib& app;
    rt::Colour DefaultTextColor, DefaultTextColor2, DefaultTextColor3;

  private:
    void bind_children(rt::Object& object);
    void bind_child(rt::Object& child);
    void bind_counter(rt::Object& counter);

    Handle<rt::Object> root_;
    UiButtonMode mode_;
    Handle<rt::ui::Text> SkillLearningNumText, SkillLearningMaxText;
    Handle<ButtonAnimePushMove> m_buttonAnime;
    bool isSelectMode = false;
    int m_ButtonPushCount = 0, m_ButtonPushTime = 0, m_ButtonPushTblIdx = 0;
};

/// A button whose additional images turn grey together with it.
class UiButtonExt : public UiButton {
  public:
    UiButtonExt(GameLib& app, rt::Object& object, int id, bool isOtherImgChk = false,
                UiButtonMode mode = {});

    void SetTextAll(std::string_view text) { SetText(text); }
    void SetCursor(bool active);
    void SetCursorBace(bool active) { UiButton::SetCursor(active, true); }
    void SetTextSibling(bool isUp);
    void SetTextIconHide(bool isHide, bool isCursorActive);
    void SetGrayDown(bool isGrayDown, bool useDefColor = true);

  private:
    std::vector<Handle<rt::ui::Image>> otherImage;
};

/// A button in a list, with captions, an "emoji" image and additional images.
struct UiButtonList : UiButtonExt {
    UiButtonList(GameLib& app, rt::Object& object, int id)
        : UiButtonExt(app, object, id, true, {.isEmojiBtn = true}) {}
};

/// A button with an image instead of a caption.
struct UiButtonImg : UiButton {
    UiButtonImg(GameLib& app, rt::Object& object, int id)
        : UiButton(app, object, id, {.isBtnText = false, .isEmojiBtn = true}) {}
};

/// A button that consists only of its main image, without a caption.
struct UiButtonImgOnly : UiButton {
    UiButtonImgOnly(GameLib& app, rt::Object& object, int id)
        : UiButton(app, object, id, {.isBtnText = false}) {}
    void SetGrayDown(bool isGrayDown);
};

/// A button that can also show the marker of a selected tab (`SetCursorLock`).
struct UiButtonLock : UiButton {
    UiButtonLock(GameLib& app, rt::Object& object, int id)
        : UiButton(app, object, id, {.isEmojiBtn = true, .isLockBace = true}) {}
};

}  // namespace seirinki::XdGUI

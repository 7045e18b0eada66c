/** Whether a finger lies on something that scrolls sideways: what is around it must not follow. */
export const sidewaysScroll = { isHeld: false };

const hold = (isHeld: boolean) => () => {
  sidewaysScroll.isHeld = isHeld;
};

/** For the content that scrolls. */
export const holdsSidewaysScroll = {
  onTouchStart: hold(true),
  onTouchEnd: hold(false),
  onTouchCancel: hold(false),
};

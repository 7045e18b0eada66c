/*
 * Puts the whole page in full screen and calls onLeft when that ends or is refused.
 */
import type { EnterFullScreen } from './fullScreen.types';

export const enterFullScreen: EnterFullScreen = (onLeft) => {
  const follow = () => {
    if (!document.fullscreenElement) onLeft();
  };
  document.addEventListener('fullscreenchange', follow);
  const page = document.documentElement;
  // Some browsers can't, and others refuse.
  (page.requestFullscreen?.() ?? Promise.reject()).catch(onLeft);
  return () => {
    // Comes before exitFullscreen, whose own change would otherwise call onLeft.
    document.removeEventListener('fullscreenchange', follow);
    if (document.fullscreenElement) void document.exitFullscreen();
  };
};

import type { EnterFullScreen } from './fullScreen.types';

export const enterFullScreen: EnterFullScreen = (onLeft) => {
  const leave = () => {
    if (document.fullscreenElement) void document.exitFullscreen();
  };
  const follow = () => {
    if (!document.fullscreenElement) onLeft();
  };
  document.addEventListener('fullscreenchange', follow);
  // Not every browser can, and some refuse.
  document.documentElement.requestFullscreen?.().catch(onLeft);
  return () => {
    document.removeEventListener('fullscreenchange', follow);
    leave();
  };
};

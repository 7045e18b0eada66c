/*
 * Supplies the local camera track while a caller wants it and the app is in the foreground. The
 * effect starts one run of followCamera and, at each app phase change, ends that run before it may
 * start another. A run reports through the shared setPreview: first the permission alone, then the
 * track, and on its end the empty preview.
 */
import { useEffect, useState } from 'react';

import { isInForeground, onAppPhaseChange } from '@/platform/app/appState';
import { hasCameraPermission } from '@/platform/calls/callPermissions';
import { openCameraPreview } from '@/platform/calls/cameraPreview';
import type { VideoTrack } from '@/platform/calls/mediaRoom.types';

interface Preview {
  track: VideoTrack | null;
  isPermitted: boolean;
}

const nothing: Preview = { track: null, isPermitted: false };

/** Opens the camera while the app is in the foreground. Doesn't ask for permission. */
export function useCameraPreview(isWanted: boolean): Preview {
  const [preview, setPreview] = useState(nothing);
  useEffect(() => {
    if (!isWanted) return undefined;
    let end = followCamera(setPreview);
    const stopListening = onAppPhaseChange(() => {
      end();
      end = isInForeground() ? followCamera(setPreview) : () => {};
    });
    return () => {
      stopListening();
      end();
    };
  }, [isWanted]);
  // Already returns the empty preview in the render where isWanted turns false, before the
  // effect's cleanup has reset the state.
  return isWanted ? preview : nothing;
}

/** Opens the camera. Returns the function that closes it, which also works before it has opened. */
function followCamera(show: (preview: Preview) => void): () => void {
  let isCurrent = true;
  let close = () => {};
  async function open() {
    const isPermitted = await hasCameraPermission();
    if (!isCurrent) return;
    show({ track: null, isPermitted });
    if (!isPermitted) return;
    const opened = await openCameraPreview();
    // The run ended while the camera was opening, when close still did nothing, so the late camera
    // must be closed here or it would stay on.
    if (!isCurrent) return opened.close();
    close = opened.close;
    show({ track: opened.track, isPermitted });
  }
  open().catch((error) => console.error('[IncomingCall] WebRTC live camera preview failed', error));
  return () => {
    isCurrent = false;
    close();
    show(nothing);
  };
}

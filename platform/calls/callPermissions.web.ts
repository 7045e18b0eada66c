const stateOf = async (name: string): Promise<PermissionState> => {
  try {
    return (await navigator.permissions.query({ name: name as PermissionName })).state;
  } catch {
    // Some browsers can't query these permissions.
    return 'prompt';
  }
};

/** Browsers ask when a device is opened, so this opens them briefly. */
export async function requestCallPermissions(withCamera: boolean): Promise<boolean> {
  const names = withCamera ? ['microphone', 'camera'] : ['microphone'];
  const states = await Promise.all(names.map(stateOf));
  if (states.every((state) => state === 'granted')) return true;
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: withCamera });
    for (const track of stream.getTracks()) track.stop();
    return true;
  } catch {
    return false;
  }
}

/** Some browsers answer "prompt" even while a page uses the device. */
export const isRefused = async (device: 'microphone' | 'camera'): Promise<boolean> =>
  (await stateOf(device)) === 'denied';

export const hasCameraPermission = async (): Promise<boolean> =>
  (await stateOf('camera')) === 'granted';

import { type Permission, PermissionsAndroid } from 'react-native';

import { application } from '../app/application';

const { RECORD_AUDIO, CAMERA, BLUETOOTH_CONNECT } = PermissionsAndroid.PERMISSIONS;

/** Older versions need no permission for headsets. */
const firstWithHeadsetPermission = 31;

async function isGranted(permission: Permission): Promise<boolean> {
  return PermissionsAndroid.check(permission);
}

/** Asks for missing permissions. The one for headsets is optional. */
export async function requestCallPermissions(withCamera: boolean): Promise<boolean> {
  const needed = withCamera ? [RECORD_AUDIO, CAMERA] : [RECORD_AUDIO];
  const hasHeadsets = Number(application.apiLevel) >= firstWithHeadsetPermission;
  const wanted = hasHeadsets ? [...needed, BLUETOOTH_CONNECT] : needed;
  const granted = await Promise.all(wanted.map(isGranted));
  if (granted.includes(false)) await PermissionsAndroid.requestMultiple(wanted);
  return (await Promise.all(needed.map(isGranted))).every(Boolean);
}

/** Whether the app may not use the device any more. Doesn't ask for the permission. */
export const isRefused = async (device: 'microphone' | 'camera'): Promise<boolean> =>
  !(await isGranted(device === 'camera' ? CAMERA : RECORD_AUDIO));

/** Doesn't ask for the permission. */
export const hasCameraPermission = (): Promise<boolean> => isGranted(CAMERA);

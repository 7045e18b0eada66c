/*
 * Handlers for the call and notification rows of a settings page. Ringtone choices go into the app
 * store and are confirmed by a message on the page. Pickers and system pages open through the
 * native ringtone module or the app settings, and a failure there ends in an alert instead of a
 * rejected promise. The two switches for running calls store the wish first, then ask Android for
 * the right it needs.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { fieldsOf, textOf } from '@/base/fields';
import { callService } from '@/platform/calls/callService';
import { ringtone } from '@/platform/calls/ringtone';
import { openAppSettings } from '@/platform/links/phoneSettings';
import { useAppStore } from '@/store/appStore';
import type { SettingsPage } from '../settingsPage';

/** Shows why one of the phone's own pages doesn't open. */
async function orAlert(title: string, fallback: string, task: () => Promise<unknown>) {
  try {
    await task();
  } catch (error) {
    // A thrown value that is no Error and an error with an empty message both end in the fallback.
    brovikAlertAlert(title, (error instanceof Error && error.message) || fallback);
  }
}

const ignore = () => {};

export function chooseRingtoneMode(page: SettingsPage, mode: 'custom' | 'vibrate'): void {
  useAppStore.getState().setIncomingRingtoneMode(mode);
  page.showMsg('Incoming ringtone updated ✓');
}

export const pickPhoneRingtone = (page: SettingsPage): Promise<void> =>
  orAlert('Ringtone Picker', 'Could not open ringtone picker', async () => {
    // Caught by orAlert, so this text becomes the alert where the native module is missing.
    if (!ringtone?.pickRingtone) {
      throw new Error('Native ringtone picker is available on Android builds only.');
    }
    const { incomingRingtoneUri, setIncomingRingtone } = useAppStore.getState();
    const picked = fieldsOf(await ringtone.pickRingtone(incomingRingtoneUri));
    const uri = textOf(picked.uri);
    // Without a uri the stored ringtone stays as it was, and no message appears.
    if (!uri) return;
    setIncomingRingtone(uri, textOf(picked.title) || 'Selected ringtone');
    page.showMsg('Phone ringtone selected ✓');
  });

export const openFullScreenCallAccess = (page: SettingsPage): Promise<void> =>
  orAlert('Full-screen Calls', 'Could not open full-screen call settings', async () => {
    // A module without canUseFullScreenIntent yields undefined, not true, so the system page
    // opens.
    if (!ringtone?.openFullScreenIntentSettings) {
      page.showMsg('Full-screen call access is handled automatically on this device.');
    } else if ((await ringtone.canUseFullScreenIntent?.()) === true) {
      page.showMsg('Full-screen incoming calls are enabled ✓');
    } else {
      await ringtone.openFullScreenIntentSettings();
    }
  });

export const openMessageNotificationTone = (): Promise<void> =>
  orAlert(
    'Message Notification Tone',
    'Could not open Android message notification settings',
    async () => (ringtone?.openChatMessageNotificationSettings ?? openAppSettings)(),
  );

export const openNotificationSettings = (): Promise<void> =>
  orAlert('Notifications', 'Could not open the notification settings', openAppSettings);

/** The wish stays stored, whatever Android answers. It may be allowed later. */
export function blockCellular({ store }: SettingsPage, isOn: boolean): void {
  useAppStore.getState().setBlockCellularDuringOrvantaCall(isOn);
  // Asked only when the switch goes on and the right isn't there yet. Nobody awaits the answer, so
  // a rejection has to end here.
  if (isOn && !store.getState().screensCalls) {
    callService?.requestCallScreeningRole?.().catch(ignore);
  }
}

export function silenceOthers({ store }: SettingsPage, isOn: boolean): void {
  useAppStore.getState().setSilenceOtherCallingAppsDuringOrvantaCall(isOn);
  if (isOn && !store.getState().silencesPhone) {
    callService?.openNotificationPolicyAccess?.().catch(ignore);
  }
}

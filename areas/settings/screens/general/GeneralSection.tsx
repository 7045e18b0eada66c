/*
 * Lays out the notification section as a column of groups, from alerts and privacy through tones
 * and calls down to the device's data. The tone and call groups take no props, as they read the
 * page and the app store themselves. The rows written out here keep no state: a press opens
 * something outside the section, selects another section or leaves a request in the page's store.
 * The encryption row has no press handler and only informs.
 */
import { pushApiUrl } from '@/config/environment';
import { openBrowser } from '@/platform/links/browser';
import { Card } from '@/ui/Card';
import { openMessageNotificationTone, openNotificationSettings } from '../../calls/ringing';
import { SettingGroup } from '../SettingGroup';
import { SettingRow } from '../SettingRow';
import type { Section } from '../sections.types';
import { useSettings } from '../shell/useSettings';
import { CallWaiting, Protection } from './DuringCalls';
import { IncomingRingtone, Ringback } from './Tones';

/**
 * The id and the title differ: the section is shown as Notification, but page.select takes ids
 * such as profile, so the id is what other code has to use.
 */
export const general: Section = {
  id: 'general',
  title: 'Notification',
  note: 'Alerts, tones and notification preferences',
  icon: 'notifications-outline',
  tint: 'blue',
  Content: GeneralSection,
};

/** How the app rings, and how it behaves around calls. */
function GeneralSection() {
  // Needed only by the two data rows. Backup moves to the section with the id backupData. Reset
  // wipes nothing by itself: it sets asked to wipe in the page's store and leaves the rest to
  // whatever reads that. The notification handlers are passed as they are because they work
  // without the page.
  const page = useSettings();
  return (
    <>
      <SettingGroup title="NOTIFICATIONS">
        <Card padded={false}>
          <SettingRow
            icon="notifications-outline"
            tint="blue"
            label="Push Alerts"
            value="Real-time notifications"
            onPress={openNotificationSettings}
          />
          <SettingRow
            separator
            icon="musical-note-outline"
            tint="mauve"
            label="Message notification tone"
            value="Choose the Android sound used for Orvanta chat notifications"
            onPress={openMessageNotificationTone}
          />
        </Card>
      </SettingGroup>
      <SettingGroup title="PRIVACY & SECURITY">
        <Card padded={false}>
          <SettingRow
            icon="lock-closed-outline"
            label="End-to-End Encryption"
            value="Secure chat encryption"
          />
          <SettingRow
            separator
            icon="document-text-outline"
            tint="slate"
            label="Privacy Policy"
            value="How Orvanta collects, uses, protects and deletes data"
            onPress={() => void openBrowser(pushApiUrl('/push/privacy-policy'))}
          />
        </Card>
      </SettingGroup>
      <IncomingRingtone />
      <CallWaiting />
      <Protection />
      <Ringback />
      <SettingGroup title="DATA">
        <Card padded={false}>
          <SettingRow
            icon="cloud-upload-outline"
            tint="sage"
            label="Backup & Data Center"
            value="Backup, restore, export and import"
            onPress={() => page.select('backupData')}
          />
          <SettingRow
            danger
            separator
            icon="refresh-outline"
            label="Reset Orvanta on This Device"
            value="Sign out and reset device preferences"
            onPress={() => page.store.setState({ asked: 'wipe' })}
          />
        </Card>
      </SettingGroup>
    </>
  );
}

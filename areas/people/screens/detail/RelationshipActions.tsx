/*
 * Offers the actions that change or end a relationship: temporary blocking, disconnecting,
 * terminating and deleting. The work itself is done by the contact actions, which receive the
 * session and the contact. What is shown follows from the session, where the blocked ids choose
 * between unblocking and a row of durations, and the contact's task disables the buttons while it
 * is busy. An ended relationship leaves only deletion.
 */
import { StyleSheet, View } from 'react-native';

import { maxBlockMinutes } from '@/contract/relationships';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { Spinner } from '@/ui/Spinner';
import { sizes, spacing } from '@/ui/theme';
import type { LocalContact } from '../../contacts/localContacts';
import type { ContactsSession } from '../contactsSession';
import { useContacts } from '../useContacts';
import {
  askToDelete,
  askToDisconnect,
  askToTerminate,
  blockContact,
  unblockContact,
} from './contactActions';

/**
 * Button labels with their length in minutes, for example 3 days × 1440 = 4320. The buttons appear
 * in the order written here, as these keys are not integers. The longest one uses the limit from
 * the contract, so the two can't drift apart.
 */
const blockMinutes = { '1H': 60, '8H': 480, '24H': 1440, '3D': 4320, '7D': maxBlockMinutes };

interface RelationshipActionsProps {
  session: ContactsSession;
  contact: LocalContact;
  /**
   * Decided by the caller, which also counts an ending known only from presence. Reading the
   * session's ended contacts here instead could disagree with the rest of the page.
   */
  isEnded: boolean;
}

export function RelationshipActions({ session, contact, isEnded }: RelationshipActionsProps) {
  const { ovUserId } = contact;
  const isBlocked = useContacts(session, (state) => state.blockedIds.has(ovUserId));
  // Tasks are kept by the contact's id, so one running action disables all the buttons here, and a
  // second can't be started from them meanwhile.
  const { isBusy } = useTaskOf(session.tasks, ovUserId);
  return (
    <>
      {!isEnded && (
        <View style={styles.block}>
          <SectionLabel>BLOCK TEMPORARILY</SectionLabel>
          {isBlocked ? (
            <Button
              kind="quiet"
              compact
              label="Unblock Now"
              disabled={isBusy}
              onPress={() => unblockContact(session, contact)}
            />
          ) : (
            <View style={styles.durations}>
              {Object.entries(blockMinutes).map(([label, minutes]) => (
                <Button
                  key={label}
                  kind="quiet"
                  compact
                  label={label}
                  disabled={isBusy}
                  onPress={() => blockContact(session, contact, minutes)}
                  style={styles.duration}
                />
              ))}
            </View>
          )}
        </View>
      )}
      <Card padded={false}>
        {!isEnded && (
          <>
            <EndRow
              label="Disconnect Contact"
              icon="unlink-outline"
              isBusy={isBusy}
              onPress={() => askToDisconnect(session, contact)}
            />
            <EndRow
              label="Terminate Relationship"
              icon="remove-circle-outline"
              isBusy={isBusy}
              separator
              onPress={() => askToTerminate(session, contact)}
            />
          </>
        )}
        <EndRow
          label="Delete Contact"
          icon="trash-outline"
          isBusy={isBusy}
          separator={!isEnded}
          onPress={() => askToDelete(session, contact)}
        />
      </Card>
    </>
  );
}

interface EndRowProps {
  label: string;
  icon: IconName;
  isBusy: boolean;
  separator?: boolean;
  onPress: () => void;
}

/**
 * While busy, a spinner of the icon's size takes its place, so the title doesn't move. The rows
 * share one busy state, so all those shown spin together, whichever was pressed.
 */
function EndRow({ label, icon, isBusy, separator, onPress }: EndRowProps) {
  return (
    <ListRow
      inset
      title={label}
      color="dangerText"
      leading={
        isBusy ? (
          <Spinner size={sizes.icon} color="dangerText" />
        ) : (
          <Icon name={icon} color="dangerText" />
        )
      }
      separator={separator}
      aria-busy={isBusy}
      disabled={isBusy}
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({
  block: { gap: 10, marginTop: spacing.small },
  durations: { flexDirection: 'row', gap: spacing.small },
  duration: { flex: 1, paddingHorizontal: 0 },
});

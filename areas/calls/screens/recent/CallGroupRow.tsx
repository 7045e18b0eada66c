/*
 * Renders one line of the recent calls as a row that unfolds into its single calls and the actions
 * for them. The parent holds the open state and handles the details, while calling and messaging
 * start here. The row's icon, summary and actions are all taken from the line's calls, whose first
 * entry is treated as the newest.
 */
import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';

import { inbox } from '@/navigation/inbox';
import { Chip } from '@/ui/Chip';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { callPerson } from '../../callPerson';
import { type CallLine, directionOf, durationOf, kindOf, missedIn } from '../../recent/callGroups';
import { callerOf } from '../../records/callRecord';
import { CallIcon } from './CallIcon';
import { timeAndDuration } from './callTimes';

interface CallGroupRowProps {
  owner: string;
  line: CallLine;
  isOpen: boolean;
  canMessage: boolean;
  onToggle: () => void;
  onDetails: () => void;
}

/** The calls with one person. Opened, it shows each call and what can be done. */
export function CallGroupRow({ owner, line, isOpen, ...others }: CallGroupRowProps) {
  const { calls, name, isFormer } = line;
  // Needs a line with at least one call, as the icon reads this entry without a check.
  const [newest] = calls;
  // Any missed call in the line turns the row's icon red, even if the newest one was answered.
  const missed = missedIn(owner, calls);
  return (
    <View>
      <ListRow
        title={name}
        titleEnd={calls.length > 1 ? `(${calls.length})` : undefined}
        leading={<CallIcon owner={owner} call={newest} isRed={missed > 0} />}
        trailing={
          <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color="mutedText" />
        }
        onPress={others.onToggle}
      >
        <Summary owner={owner} line={line} />
        {isFormer && (
          <Text variant="caption" color="warning" numberOfLines={1}>
            Former Orvanta identity · historical calls
          </Text>
        )}
      </ListRow>
      {isOpen && (
        <View style={styles.opened}>
          <Actions line={line} canMessage={others.canMessage} onDetails={others.onDetails} />
          {calls.map((call) => (
            <View key={call.callId} style={styles.call}>
              <CallIcon owner={owner} call={call} size={24} />
              <Text variant="note" color="softText" style={styles.kind}>
                {kindOf(owner, call)}
              </Text>
              <Text variant="caption" color="mutedText">
                {timeAndDuration(call)}
              </Text>
            </View>
          ))}
        </View>
      )}
    </View>
  );
}

/**
 * Describes a single call by its kind and several by their number. Three calls with one missed
 * give "3 calls · 1 missed", followed by the duration if there is one.
 */
function Summary({ owner, line: { calls } }: { owner: string; line: CallLine }) {
  const [newest] = calls;
  const missed = missedIn(owner, calls);
  const duration = durationOf(calls);
  const isSingle = calls.length === 1;
  // Only a single missed call colours the whole text. With several calls the red is kept for the
  // missed count, so the rest stays muted.
  const isRed = isSingle && directionOf(owner, newest) === 'missed';
  return (
    <Text variant="note" color={isRed ? 'dangerText' : 'mutedText'} numberOfLines={1}>
      {isSingle ? `${kindOf(owner, newest)} call` : `${calls.length} calls`}
      {!isSingle && missed > 0 && (
        <Text variant="note" color="dangerText">{` · ${missed} missed`}</Text>
      )}
      {duration && ` · ${duration}`}
    </Text>
  );
}

type ActionsProps = Pick<CallGroupRowProps, 'line' | 'canMessage' | 'onDetails'>;

/**
 * A former identity can be neither called nor messaged from here, which leaves Details as its only
 * action.
 */
function Actions({ line, canMessage, onDetails }: ActionsProps) {
  const router = useRouter();
  const { peer, name, avatar, phone, isFormer } = line;
  const [newest] = line.calls;
  // Whoever has missed a group's call wants to reach the group.
  const called = newest.groupId ? callerOf(newest) : { ovUserId: peer, name, avatar, phone };
  // Marks the visible labels of a group's calls, as in "Group Audio". The spoken labels name the
  // person or group that will really be called.
  const kind = newest.groupId ? 'Group ' : '';
  // Takes the kind of call first and returns the press handler, so call(false) in the markup
  // doesn't dial while rendering.
  const call = (isVideo: boolean) => () => void callPerson(called, isVideo);
  const message = () => {
    // Left in the inbox before navigating, so that the person is already waiting there when the
    // messages tab comes up.
    inbox.leave({ pendingMessagePerson: { ovUserId: peer, name, phone, avatar } });
    router.navigate('/(tabs)/comms');
  };
  return (
    <View style={styles.actions}>
      {!isFormer && (
        <>
          {canMessage && <Chip label="Message" onPress={message} />}
          <Chip
            label={`${kind}Audio`}
            accessibilityLabel={`Audio call to ${called.name}`}
            onPress={call(false)}
          />
          <Chip
            label={`${kind}Video`}
            accessibilityLabel={`Video call to ${called.name}`}
            onPress={call(true)}
          />
        </>
      )}
      <Chip label="Details" accessibilityLabel={`Call details for ${name}`} onPress={onDetails} />
    </View>
  );
}

/**
 * Used twice with opposite signs: the opened part is moved in by the gutter plus 60, and the
 * actions are moved back by 60. The chips therefore start at the gutter while the calls below them
 * stay indented.
 */
const indent = 60;

const styles = StyleSheet.create({
  // Under the names of the rows.
  opened: {
    gap: spacing.tiny,
    paddingLeft: spacing.gutter + indent,
    paddingRight: spacing.gutter,
    paddingBottom: spacing.snug,
  },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: spacing.small,
    // All of them fit into one line of a narrow phone.
    marginLeft: -indent,
    marginBottom: 6,
  },
  call: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 32 },
  kind: { flex: 1 },
});

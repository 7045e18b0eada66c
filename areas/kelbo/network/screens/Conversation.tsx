/*
 * Shows one enquiry with its replies, the case sections that room screens contribute and, on the
 * receiving side, a reply box. The selection says which enquiry was opened, the desk's lists
 * supply its current state, and the thread store supplies replies and case details. While the
 * screen is up, useFollowing is given the function that follows this thread. Replies go out
 * through sendEnquiryReply.
 */
import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatMoment } from '@/base/dates';
import type { KelboEnquiry } from '@/contract/kelbo/enquiries';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { draftName, select } from '../../workspace/desk';
import { Divider, PanelCard, PanelInput } from '../../workspace/screens/kit';
import { type CaseSectionProps, useRoomScreens } from '../../workspace/screens/roomScreens';
import { useDesk, useDeskState, useIsDeskBusy } from '../../workspace/screens/useDesk';
import { useFollowing } from '../../workspace/screens/useFollowing';
import { followThread, sendEnquiryReply, threadOf } from '../enquiries';
import { Partners } from './Enquiries';

/** An open enquiry, with what has come of it. */
export function Conversation({
  selection: { data, perspective },
}: {
  /**
   * Data is a copy from the moment of opening. It supplies the id to look up, and stands in when
   * neither list holds that enquiry any more.
   */
  selection: { data: KelboEnquiry; perspective: CaseSectionProps['perspective'] };
}) {
  const desk = useDesk();
  // Not every room screen has case sections, so a missing list counts as empty. They are rendered
  // further down just while the desk is acting in a capacity.
  const sections = useRoomScreens().flatMap(({ caseSections }) => caseSections ?? []);
  // While responses is not yet there, neither replies nor the 'No replies' text appear. That text
  // needs a loaded, empty list, so loading is never mistaken for silence.
  const { responses, isLoading } = useStore(threadOf(desk));
  // The lists are newer than what was opened.
  const enquiry = useDeskState(
    ({ sent, received }) => [...sent, ...received].find(({ id }) => id === data.id) ?? data,
  );
  // Keeps the same function between renders until the desk or the enquiry changes. An inline
  // function would be a new one on each render, and useFollowing couldn't tell that from a change
  // of thread.
  const follow = useCallback(() => followThread(desk, data.id), [desk, data.id]);
  useFollowing(follow, true);
  const { subject, status, message } = enquiry;
  return (
    <PanelCard>
      <View>
        <Text variant="heading">{subject || 'Enquiry'}</Text>
        <Partners enquiry={enquiry} isReceived={perspective === 'received'} />
        <Text variant="note" color="mutedText">{`Status: ${status || 'Unknown'}`}</Text>
      </View>
      <Text>{message}</Text>
      {desk.acting &&
        sections.map((Part, index) => (
          <Part
            // The list never changes, and minified components have no names of their own.
            key={`${index} ${perspective} ${enquiry.id}`}
            enquiry={enquiry}
            perspective={perspective}
          />
        ))}
      <Divider />
      <Text variant="strong">Conversation</Text>
      {isLoading && <Spinner />}
      {responses?.map((response) => (
        <View key={response.id} style={styles.response}>
          <Text>{response.message}</Text>
          <Text variant="caption" color="mutedText">
            {formatMoment(response.created_at)}
          </Text>
        </View>
      ))}
      {responses?.length === 0 && (
        <Text variant="note" color="mutedText">
          No replies recorded yet.
        </Text>
      )}
      {perspective === 'received' && <ReplyBox enquiry={enquiry} />}
      <Button kind="outlined" label="Back to Enquiries" onPress={() => select(desk, null)} />
    </PanelCard>
  );
}

/**
 * The statuses in which an enquiry can still be answered. In any other, the reply box is hidden,
 * even from someone who has the permission.
 */
const open = ['sent', 'acknowledged', 'responded'];

/**
 * The hooks all come before the early return, since React needs them to run on every render,
 * whether or not the box is shown.
 */
function ReplyBox({ enquiry }: { enquiry: KelboEnquiry }) {
  const desk = useDesk();
  const isBusy = useIsDeskBusy();
  const details = useStore(threadOf(desk), (now) => now.details);
  // The name includes the enquiry's id, so unfinished replies to two enquiries don't mix. The
  // function that drops the draft is handed to sendEnquiryReply and isn't called here.
  const [reply, setReply, dropReply] = useDraft(draftName(desk, `reply:${enquiry.id}`), '');
  // In an acting capacity, the case itself says who may reply, and its details must belong to this
  // enquiry; until they have loaded, the box stays hidden. Without a capacity, the desk's general
  // permission decides.
  const mayReply = desk.acting
    ? details?.caseId === enquiry.id && details.canReply
    : desk.may('enquiry.respond');
  if (!mayReply || !open.includes(enquiry.status)) return null;
  return (
    <>
      <PanelInput
        multiline
        placeholder="Reply on behalf of your business"
        value={reply}
        onChange={setReply}
      />
      <Button
        label="Send reply"
        busy={isBusy}
        onPress={() => sendEnquiryReply(desk, enquiry, reply, dropReply)}
      />
    </>
  );
}

const styles = StyleSheet.create({ response: { gap: spacing.tiny / 2 } });

/*
 * Lists the unfinished requests to the business in two groups, those waiting for review and those
 * in progress. The stored requests and the ids of the unfinished ones are followed separately and
 * then joined, since whether a request is finished depends on more than the request itself. A tap
 * on a row puts its id in the frame as requestDetail, which RequestDetailsScreen reads; a long
 * press starts deleting it.
 */
import { StyleSheet, View } from 'react-native';

import { Avatar } from '@/ui/Avatar';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { Pill } from '@/ui/records/Pill';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { BrovikJobRequest } from '../../../records/work/jobRequests';
import { frame } from '../../../workspace/frame';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { isUnfinished } from '../../acceptance';
import { clientNameOf, deleteIncomingRequest } from '../../businessTerms';
import { incomingRequestsLoader, jobRequests } from '../../jobRequests';
import { isWaitingForReview } from '../../stages';
import { bargainInWords } from '../../terms';
import { jobRequestStages, stageOf } from './stageBadges';

/** What clients ask of the business, as long as there is something to do. */
export function IncomingRequests() {
  const workspace = useWorkspace();
  const all = useSlice(jobRequests, (now) => now.jobRequests);
  // As a text, so that it also follows the orders that are made of them.
  const openIds = useSlice(jobRequests, (now) =>
    now.jobRequests
      .filter((request) => isUnfinished(workspace, request))
      .map(({ id }) => id)
      .join(' '),
  ).split(' ');
  // Joined ids such as 'a1 b2' compare by value, where a new array would differ on each reading.
  // This needs ids without spaces. With nothing open, split gives one empty text, which matches no
  // real id, so the list is empty.
  const open = all.filter(({ id }) => openIds.includes(id));
  // The second test is the exact opposite of the first, so each open request lands in one group
  // and none in both.
  const groups: [string, BrovikJobRequest[]][] = [
    ['Needs review', open.filter(isWaitingForReview)],
    ['In progress', open.filter((request) => !isWaitingForReview(request))],
  ];
  // RecordsStatus gets the full list and the number shown, so it can tell having no requests from
  // having just finished ones. A group without requests loses its label too.
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">Incoming Requests</Text>
        <Text variant="note" color="mutedText">
          Job requests from Orvanta clients
        </Text>
      </View>
      <RecordsStatus
        loader={incomingRequestsLoader}
        records={all}
        shown={open.length}
        empty={{
          icon: 'mail-open-outline',
          title: 'No incoming requests yet',
          note: 'When clients send job requests via Orvanta, they appear here',
        }}
      />
      {groups.map(
        ([label, requests]) =>
          requests.length > 0 && (
            <View key={label} style={styles.group}>
              <SectionLabel>{`${label} (${requests.length})`}</SectionLabel>
              <Card padded={false}>
                {requests.map((request, index) => (
                  <IncomingRequestRow key={request.id} req={request} isFirst={index === 0} />
                ))}
              </Card>
            </View>
          ),
      )}
    </WorkspacePage>
  );
}

interface IncomingRequestRowProps {
  req: BrovikJobRequest;
  isFirst: boolean;
}

function IncomingRequestRow({ req, isFirst }: IncomingRequestRowProps) {
  const workspace = useWorkspace();
  const stage = jobRequestStages[stageOf(req)];
  // Without a garment type there is no note at all. A piece count that is 0 or absent is shown as
  // 1, so the row reads '1 piece(s)'.
  return (
    <ListRow
      inset
      chevron
      separator={!isFirst}
      title={clientNameOf(req)}
      note={req.garmentType && `${req.garmentType} · ${String(req.pieces || 1)} piece(s)`}
      leading={
        <Avatar name={clientNameOf(req)} uri={req.fromPhoto} seed={req.senderUid} size={40} />
      }
      trailing={<Pill label={stage.label} color={stage.color} />}
      onPress={() => frame.change(workspace, { requestDetail: req.id })}
      onLongPress={() => deleteIncomingRequest(workspace, req)}
    >
      <Text variant="caption" color="softText">
        {bargainInWords(req, 'tailor')}
      </Text>
    </ListRow>
  );
}

const styles = StyleSheet.create({ group: { gap: spacing.small } });

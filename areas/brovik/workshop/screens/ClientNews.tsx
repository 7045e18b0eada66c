/*
 * Shows the client the latest unopened notices, gathered from case events and received notices.
 * Both lists are merged, sorted from new to old, cut to one notice per source and then cleared of
 * those read, handled or outdated. That order matters, since the cut relies on the sorting and
 * must come before the clearing. Tapping a row records the notice as actioned and then opens what
 * it is about.
 */
import { formatMoment } from '@/base/dates';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { clientCenter } from '../../money/clientCenter';
import { clientOrders } from '../../orders/clientOrders';
import { caseEvents } from '../../proof/caseEvents';
import type { BrovikNotice } from '../../records/people/notices';
import { jobRequests } from '../../requests/jobRequests';
import { Section } from '../../workspace/screens/Section';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { actionCenter, setActionItemLifecycle } from '../actionCenter';
import { isForClients, isOutdated, openNoticed } from '../clientNotices';

const mostNews = 5;

/** Of each order, request, case or card. What came before has been overtaken. */
const newestOfEach = (notices: readonly BrovikNotice[]): BrovikNotice[] =>
  notices.filter(
    ({ sourceId }, index) =>
      !sourceId || notices.findIndex((notice) => notice.sourceId === sourceId) === index,
  );

/** What tailors have told the client, until it was opened. */
export function ClientNews() {
  const workspace = useWorkspace();
  const { receivedNotices, actionCenterLifecycle: known } = useSlice(actionCenter, (now) => now);
  const events = useSlice(caseEvents, (now) => now.events);
  // What is outdated changes with these.
  useSlice(clientOrders, (now) => now.clientOrders);
  useSlice(clientCenter, (now) => now.clientProformas);
  useSlice(jobRequests, (now) => now.sentRequests);
  const ofCases = events.filter(({ isForClient }) => isForClient);
  // Newest first, because newestOfEach keeps the first notice it meets for a source. Notices
  // without a sourceId are all kept there.
  const notices = [...ofCases, ...receivedNotices]
    .filter(isForClients)
    .sort((one, other) => other.createdAt - one.createdAt);
  // Clearing comes last so that an old notice does not return once its successor is read. If an
  // order has a read notice from moment 30 and an unread one from moment 20, the first step keeps
  // the one from 30, the filter removes it, and the order shows nothing.
  const news = newestOfEach(notices).filter(
    (notice) => !notice.read && !known[notice.id] && !isOutdated(workspace, notice),
  );
  if (!news.length) return null;
  return (
    <Section title="News From Your Tailors" note="Tap one to see more.">
      <Card padded={false}>
        {news.slice(0, mostNews).map((notice, index) => (
          <ListRow
            key={notice.id}
            inset
            chevron
            separator={index > 0}
            title={notice.title}
            note={notice.message}
            onPress={() => {
              // Any lifecycle stored under this id makes the filter above leave the notice out.
              setActionItemLifecycle(workspace, notice.id, 'actioned');
              openNoticed(workspace, notice);
            }}
          >
            <Text variant="caption" color="mutedText">
              {formatMoment(notice.createdAt || null)}
            </Text>
          </ListRow>
        ))}
      </Card>
    </Section>
  );
}

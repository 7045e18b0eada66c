import { act, render, screen } from '@testing-library/react-native';
import { createStore } from 'zustand/vanilla';

import { nothingYet } from '@/base/list';
import type { ConversationList } from '../conversationList';
import type { ConversationListState } from '../listSession';
import { keepSameRows, mergeRows } from '../mergeRows';
import type { ListedConversation } from '../records';
import { createMessagesSession } from './messagesSession';
import { RowList } from './RowList';

const mockDrawn: string[] = [];
jest.mock('@/ui/ListRow', () => {
  const { ListRow } = jest.requireActual('@/ui/ListRow');
  return {
    ListRow: (props: { title: string }) => {
      mockDrawn.push(props.title);
      return <ListRow {...props} />;
    },
  };
});
jest.mock('@shopify/flash-list/dist/recyclerview/utils/measureLayout', () => {
  const box = (height: number) => () => ({ x: 0, y: 0, width: 400, height });
  return {
    ...jest.requireActual('@shopify/flash-list/dist/recyclerview/utils/measureLayout'),
    measureParentSize: box(800),
    measureFirstChildLayout: box(800),
    measureItemLayout: box(72),
  };
});
jest.mock('expo-router', () => ({ useRouter: () => null }));

/** A list from the server, with only new objects. */
const listing = (lastTsOfFifth: number) =>
  Array.from({ length: 1000 }, (_, index) => ({
    participants: ['me', `person ${index}`],
    title: `Person ${index}`,
    lastMessage: 'Hello',
    lastTs: index === 5 ? lastTsOfFifth : 5000 - index,
    metadata: {},
  })) as unknown as ListedConversation[];

test('a refresh of 1,000 conversations draws only the one that has changed', () => {
  const store = createStore<ConversationListState>(() => ({
    ...nothingYet,
    status: 'ready',
    invitations: [],
    privateNews: [],
  }));
  const refresh = (lastTsOfFifth: number) =>
    act(() =>
      store.setState(({ rows }) => ({
        rows: keepSameRows(
          rows,
          mergeRows('me', { contacts: [], records: listing(lastTsOfFifth) }),
        ),
      })),
    );
  refresh(4995);
  render(<RowList session={createMessagesSession({ store } as ConversationList, 'all')} />);
  // Rows below the lower edge are drawn with the next change.
  refresh(4995.5);
  expect(screen.getByText('Person 5')).toBeTruthy();
  expect(mockDrawn.length).toBeLessThan(50);

  mockDrawn.length = 0;
  refresh(4995.5);
  expect(mockDrawn).toEqual([]);
  refresh(6000);
  expect(mockDrawn).toEqual(['Person 5']);
});

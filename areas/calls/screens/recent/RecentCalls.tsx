/*
 * Shows the call history as one flat list in which period headings alternate with lines of grouped
 * calls. The session's calls are grouped and filtered, joined with names and contacts, narrowed by
 * the search text and then laid out as rows. The parent owns the search, while this component
 * keeps which periods are closed, which groups are open and whose details are shown.
 */
import { type Ref, useMemo, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useStore } from 'zustand';

import { fitsPerson } from '@/areas/people/contacts/fitsPerson';
import { useHour } from '@/server/useHour';
import { useAppStore } from '@/store/appStore';
import { dragDismissal } from '@/ui/dragDismissal';
import { FilterChips } from '@/ui/FilterChips';
import { ListStatus } from '@/ui/ListStatus';
import { SearchField } from '@/ui/SearchField';
import { SteadyList } from '@/ui/SteadyList';
import { spacing } from '@/ui/theme';
import { useFromTop } from '@/ui/useFromTop';
import { type CallFilter, type CallLine, groupCalls, type Period } from '../../recent/callGroups';
import type { RecentSession } from '../../recent/recentSession';
import { CallDetails } from './CallDetails';
import { CallGroupRow } from './CallGroupRow';
import { PeriodHeader } from './PeriodHeader';

const filters: { value: CallFilter; label: string }[] = [
  { value: 'all', label: 'All' },
  { value: 'missed', label: 'Missed' },
  { value: 'incoming', label: 'Incoming' },
  { value: 'outgoing', label: 'Outgoing' },
];

/** What people look for. */
export interface CallSearch {
  filter: CallFilter;
  text: string;
}

/**
 * The search is controlled from outside: onSearch receives a whole new search, in which the part
 * that wasn't touched is carried over.
 */
interface RecentCallsProps {
  session: RecentSession;
  search: CallSearch;
  onSearch: (search: CallSearch) => void;
  searchRef: Ref<TextInput>;
  /** Offers to open the chat with a person. */
  canMessage: boolean;
}

export function RecentCalls(props: RecentCallsProps) {
  const { session, search, onSearch, searchRef, canMessage } = props;
  const { filter, text } = search;
  // Remembers the closed periods but the open groups, so with both sets empty at the start all
  // periods are open and all groups are folded.
  const [closedPeriods, togglePeriod] = useToggled();
  // Opening a group doesn't change the rows, so the list also gets this set as extraData.
  // Otherwise it wouldn't know that a row has to be drawn again.
  const [openGroups, toggleGroup] = useToggled();
  // Keeps the line itself and not its key, so the open sheet goes on showing the calls it was
  // opened with, even if the list changes or the filter drops that line.
  const [details, setDetails] = useState<CallLine | null>(null);
  const lines = useLines(session, filter, text);
  const list = useFromTop<Period | CallLine>(`${filter} ${text}`);

  // Puts a period's heading before its first line and leaves the lines out if the period is
  // closed. With lines A and B in one period and C in the next, the rows are heading, A, B,
  // heading, C; closing the first period leaves heading, heading, C. Lines of a period must be
  // adjacent, or its heading and key would appear twice.
  const rows = useMemo(() => {
    const shown: (Period | CallLine)[] = [];
    let period = '';
    for (const line of lines) {
      if (line.period.key !== period) shown.push(line.period);
      period = line.period.key;
      if (!closedPeriods.has(period)) shown.push(line);
    }
    return shown;
  }, [lines, closedPeriods]);

  return (
    <View style={styles.fill}>
      <View style={styles.tools}>
        <FilterChips
          filters={filters}
          chosen={filter}
          onChoose={(chosen) => onSearch({ ...search, filter: chosen })}
        />
        <SearchField
          ref={searchRef}
          value={text}
          onChangeText={(typed) => onSearch({ ...search, text: typed })}
          placeholder="Search recent calls..."
          clearLabel="Clear call search"
        />
      </View>
      <ListStatus
        list={session.calls}
        shown={rows.length}
        empty={{
          icon: 'time-outline',
          title: 'No call history yet',
          note: text || filter !== 'all' ? 'Nothing matches the search and the filter.' : undefined,
        }}
      />
      {rows.length > 0 && (
        <SteadyList
          ref={list}
          data={rows}
          extraData={openGroups}
          keyExtractor={({ key }) => key}
          getItemType={(row) => ('calls' in row ? 'calls' : 'period')}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode={dragDismissal}
          contentContainerStyle={styles.list}
          renderItem={({ item }) =>
            'calls' in item ? (
              <CallGroupRow
                owner={session.owner}
                line={item}
                isOpen={openGroups.has(item.key)}
                canMessage={canMessage}
                onToggle={() => toggleGroup(item.key)}
                onDetails={() => setDetails(item)}
              />
            ) : (
              <PeriodHeader
                label={item.label}
                isOpen={!closedPeriods.has(item.key)}
                onToggle={() => togglePeriod(item.key)}
              />
            )
          }
        />
      )}
      <CallDetails owner={session.owner} line={details} onClose={() => setDetails(null)} />
    </View>
  );
}

function useToggled(): [ReadonlySet<string>, (key: string) => void] {
  const [keys, setKeys] = useState<ReadonlySet<string>>(new Set());
  const toggle = (key: string) =>
    setKeys((before) => {
      // Copies the set, because React ignores an update that returns the same object, and the
      // memoised rows depend on a new reference.
      const after = new Set(before);
      // Set.delete tells whether the key was there, so one call both removes a present key and
      // reveals that an absent one must be added.
      if (!after.delete(key)) after.add(key);
      return after;
    });
  return [keys, toggle];
}

function useLines(session: RecentSession, filter: CallFilter, text: string): CallLine[] {
  // Passed into the grouping and listed as a dependency, so the lines are computed again when the
  // hour changes, even if no call was added.
  const hour = useHour();
  const { contacts, formerPeers } = useStore(session.store);
  const calls = useStore(session.calls.store, ({ rows }) => rows);
  const identities = useAppStore((state) => state.profileIdentityById);
  return useMemo(() => {
    const contactById = new Map(contacts.map((contact) => [contact.ovUserId, contact]));
    // The callback returns an empty array to drop a group and an object to keep it, so flatMap
    // filters and converts in one pass.
    return groupCalls(session.owner, calls, filter, hour).flatMap((group) => {
      const [newest] = group.calls;
      const isOwn = newest.callerOvUserId === session.owner;
      const contact = contactById.get(group.peer);
      // A record stores both sides, so the other person is the callee if the owner placed the
      // newest call and the caller otherwise. The avatar below follows the same rule.
      const storedName = isOwn ? newest.toName : newest.fromName;
      // A contact's name goes before the one stored with the call. Somebody who isn't a contact
      // can still be found by the stored name, but has no phone number to match.
      const known = { name: contact?.name || storedName, phone: contact?.phone ?? '' };
      if (!fitsPerson(known, text)) return [];
      return {
        ...group,
        name: contact?.name || identities[group.peer]?.name || storedName || 'Unknown',
        avatar: contact?.avatar || (isOwn ? newest.calleeAvatar : newest.callerAvatar),
        phone: known.phone,
        isFormer: formerPeers.has(group.peer),
      };
    });
  }, [session, calls, hour, contacts, formerPeers, identities, filter, text]);
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  tools: { gap: 10, paddingTop: 14, paddingBottom: 6, paddingHorizontal: spacing.gutter },
  list: { paddingBottom: spacing.large },
});

/*
 * Shows the recent calls and the dial pad as two tabs, either as a screen of its own or as bare
 * content inside another. One session per account feeds both tabs, and what was dialled or
 * searched is held here because only the selected tab is mounted. Effects open the session while
 * the screen is seen, clear the missed calls once the history is in view and answer requests to
 * search.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';

import { useInbox } from '@/navigation/useInbox';
import { useOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { useIsSeen } from '@/ui/IsShown';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Segments } from '@/ui/Segments';
import { spacing } from '@/ui/theme';
import { dismissMissedCalls } from '../missedCall';
import { createRecentSession } from '../recent/recentSession';
import { CallBar } from './CallBubble';
import { DialPad } from './dial/DialPad';
import { type CallSearch, RecentCalls } from './recent/RecentCalls';
import { useCallEngine, useCallLayer } from './useCallEngine';

/** Set by the Chat tab; the route passes none of these. */
interface CallsScreenProps {
  embedded?: boolean;
  hideHeader?: boolean;
}

export function CallsScreen(props: CallsScreenProps) {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  // The key remounts the screen for another account.
  return <OwnCalls key={owner} owner={owner} {...props} />;
}

function OwnCalls({ owner, embedded = false, hideHeader }: CallsScreenProps & { owner: string }) {
  // Created once per mount, through the initialiser. As the account is the key of this component,
  // a session never serves two accounts.
  const [session] = useState(() => createRecentSession(owner));
  const [tab, setTab] = useState<'history' | 'dialpad'>('history');
  // Both stay while the other tab shows.
  const [dialled, setDialled] = useState('');
  const [search, setSearch] = useState<CallSearch>({ filter: 'all', text: '' });
  const searchRef = useRef<TextInput>(null);
  const isSeen = useIsSeen();
  const isOnline = useOnlineAccess();
  const isInCall = useCallEngine(({ callState }) => callState !== 'idle');
  const hasBubble = useCallLayer() === 'bubble';
  const isRinging = useAppStore(({ incomingCall }) => incomingCall !== null);

  // Also after each call, answered or not.
  useEffect(() => {
    // Read from the store without subscribing, so that the end of loading doesn't run the effect
    // again.
    const isLoaded = session.calls.store.getState().status === 'ready';
    // A list that is already loaded isn't opened during a call. When the call ends, `isInCall` or
    // `isRinging` changes and the effect opens the session again, which brings in the new entry. A
    // list that isn't ready yet is opened even during a call.
    const isWaiting = (isInCall || isRinging) && isLoaded;
    // What `open` returns becomes the effect's cleanup, so it runs when the screen is hidden or a
    // dependency changes.
    return isSeen && !isWaiting ? session.open(isOnline) : undefined;
  }, [session, isSeen, isOnline, isInCall, isRinging]);
  useEffect(() => {
    // Being on the dial pad doesn't count as having seen the missed calls.
    if (isSeen && tab === 'history') void dismissMissedCalls();
  }, [isSeen, tab]);
  useInbox('pendingSearch', () => {
    // The search field belongs to the history tab and doesn't exist while the dial pad shows. The
    // tab is switched first, and the focus waits a frame for the field to mount.
    setTab('history');
    requestAnimationFrame(() => searchRef.current?.focus());
  });

  const content = (
    <>
      {isSeen && hasBubble && <CallBar />}
      <View style={styles.tabs}>
        <Segments
          selected={tab}
          onSelect={setTab}
          segments={[
            { value: 'history', label: 'Recent', icon: 'time-outline' },
            { value: 'dialpad', label: 'Dial Pad', icon: 'keypad-outline' },
          ]}
        />
      </View>
      {tab === 'history' ? (
        <RecentCalls
          session={session}
          search={search}
          onSearch={setSearch}
          searchRef={searchRef}
          canMessage={embedded}
        />
      ) : (
        <DialPad session={session} dialled={dialled} onDial={setDialled} />
      )}
    </>
  );
  // The host brings its own frame, so `hideHeader` matters only below.
  if (embedded) return content;
  return (
    <Screen aboveTabs scrolls={false} header={!hideHeader && <ScreenHeader title="Calls" />}>
      {content}
    </Screen>
  );
}

const styles = StyleSheet.create({
  tabs: { paddingTop: 14, paddingHorizontal: spacing.gutter },
});

/*
 * Opens a workspace for an area and draws its frame, notices and current page. The workspace
 * outlives changes of identity, while the desk below it belongs to one identity and is replaced
 * together with its screen. Rooms supply the pages, the screens for selections, the steps back and
 * the covers; the components here pick among them by the route and the desk's state. Ways out
 * through the frame first pass the registration guard, so an open registration is saved before it
 * disappears.
 */
import { type ComponentType, createElement, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { FeatureScreen } from '@/navigation/feature/FeatureScreen';
import { useMainApp } from '@/navigation/feature/MainApp';
import { useBack } from '@/navigation/useBack';
import { pageState } from '@/store/pageState';
import { Button } from '@/ui/Button';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { Icon } from '@/ui/Icon';
import { Scroller } from '@/ui/Scroller';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { handleWorkspaceBack, openDesk } from '../desk';
import type { Kelbo } from '../kelbo';
import { runAfterRegistrationSave } from '../registrationGuard';
import { isMissingSomething } from '../sections';
import { type ActingIdentity, openWorkspace, type Workspace } from '../workspace';
import { KelboCompanySwitcher } from './CompanySwitcher';
import { Empty, PanelCard } from './kit';
import { type RoomScreens, useRoomScreens } from './roomScreens';
import { DeskContext, useDesk, useDeskState, usePreferences } from './useDesk';
import { WorkspaceBar } from './WorkspaceBar';
import { MoreDestinations, useTabLayout, WorkspaceTabs } from './WorkspaceTabs';

/** An area of the feature, at the destination that `entry` names. */
export function KelboWorkspace({ kelbo, entry }: { kelbo: Kelbo; entry: string }) {
  // Opened once for as long as this component is mounted: another `kelbo` or `entry` has no effect
  // without a new mount.
  const [workspace] = useState(() => openWorkspace(kelbo, entry));
  const state = useStore(workspace.store);
  useEffect(() => workspace.open(), [workspace]);

  const identity = workspace.identityIn(state);
  const { acting, companyId, actions, notice, reloads } = identity;
  // A change in any of these mounts a new screen, and with it a new desk. As text, `actions` is
  // compared by its content, so an equal list in a new array keeps the desk.
  const key = JSON.stringify([acting?.capacity, companyId, actions, notice, reloads]);
  return (
    <KelboWorkspaceScreen
      key={key}
      workspace={workspace}
      identity={identity}
      canSwitchCompany={workspace.canSwitchIn(state)}
    />
  );
}

interface WorkspaceScreenProps {
  workspace: Workspace;
  identity: ActingIdentity;
  canSwitchCompany: boolean;
}

function KelboWorkspaceScreen({ workspace, identity, canSwitchCompany }: WorkspaceScreenProps) {
  const mainApp = useMainApp();
  const rooms = useRoomScreens();
  // The desk keeps the identity it was opened with. That is right only because the key above
  // mounts this screen anew for another one.
  const [desk] = useState(() => openDesk(workspace, identity));
  useEffect(() => desk.open(), [desk]);
  // Stands after the effect that opens the desk, as effects run in their order: the rooms begin
  // with a desk that has been opened.
  useEffect(() => {
    for (const { begin } of rooms) begin?.(desk);
  }, [rooms, desk]);

  const { registrationLeave, store } = workspace.kelbo;
  // Rooms without a step back add nothing; the others keep the order of the rooms.
  const steps = rooms.flatMap(({ goBack }) => goBack ?? []);
  const goBack = () => void handleWorkspaceBack(desk, steps);
  useBack(goBack);

  async function showServices() {
    // The next opening of the feature begins with the choice of an area.
    if (await mainApp.showServices()) store.setState({ area: null });
  }
  // Each room's cover wraps the result of the rooms before it, so the last room with one is
  // outermost. The desk's context surrounds the footer and the bar too, since they read from it.
  return (
    <DeskContext value={desk}>
      <FeatureScreen
        aboveTabs
        scrolls={false}
        serviceName="Kelbo"
        footer={<WorkspaceTabs />}
        onServices={() => runAfterRegistrationSave(registrationLeave, showServices)}
        onRoute={(target) =>
          runAfterRegistrationSave(registrationLeave, () => mainApp.open(target))
        }
      >
        <WorkspaceBar canSwitchCompany={canSwitchCompany} onBack={goBack} />
        {canSwitchCompany && <KelboCompanySwitcher />}
        <Notices />
        {rooms.reduce(
          (content, { Cover }) => (Cover ? <Cover>{content}</Cover> : content),
          <Content />,
        )}
      </FeatureScreen>
    </DeskContext>
  );
}

/** Above the content: what has happened, and what could not be loaded. */
function Notices() {
  const colors = useColors();
  const desk = useDesk();
  const route = useStore(desk.workspace.store, (now) => now.route);
  const { notice, isLoading, refusal, failures } = useDeskState((now) => now);
  const { area, destination } = route;
  // Comes from the identity and shows only in Clients & Relations. The other `notice` is the
  // desk's own, appears in both areas and goes away when pressed.
  const companyNotice = area === 'cr' && desk.notice;
  // The home of Business & Networks gets no spinner here while it loads.
  const spins = isLoading && !(area === 'bn' && destination === 'Home');
  // Waits until loading has ended, as failures aren't final before. After a refusal the page
  // itself explains what is wrong and offers another try.
  const isIncomplete = !isLoading && !refusal && isMissingSomething(route, failures);
  // Without this, the empty view's padding would leave a gap above the content.
  if (!companyNotice && !spins && notice === '' && !isIncomplete) return null;
  return (
    <View style={styles.notices}>
      {companyNotice && (
        <Text variant="note" color="pending" accessibilityLiveRegion="polite">
          {companyNotice}
        </Text>
      )}
      {spins && <Spinner />}
      {notice !== '' && (
        <Touchable
          accessibilityLabel="Dismiss Kelbo notice"
          onPress={() => desk.tell('')}
          style={[styles.notice, { backgroundColor: colors.raised }]}
        >
          <Text variant="label" accessibilityLiveRegion="polite" style={styles.fill}>
            {notice}
          </Text>
          <Icon name="close" size={18} color="mutedText" />
        </Touchable>
      )}
      {isIncomplete && (
        <View style={[styles.banner, { backgroundColor: colors.warningSoft }]}>
          <Text variant="label">Connection required</Text>
          <Text variant="note" color="softText">
            This section could not load. Your other Kelbo workspaces remain available.
          </Text>
          <Button
            compact
            kind="outlined"
            label="Retry connection"
            accessibilityLabel="Retry loading this Kelbo workspace"
            onPress={desk.load}
          />
        </View>
      )}
    </View>
  );
}

function Content() {
  const { workspace } = useDesk();
  const { compact } = usePreferences();
  const { more } = useTabLayout();
  const { area, destination } = useStore(workspace.store, ({ route }) => route);
  const { isMoreOpen, visit, settingsPage, selection } = useDeskState((now) => now);
  const rooms = useRoomScreens();
  // Others open within the page.
  const cover = selection && selectionScreen(rooms, selection.kind) ? selection.kind : '';
  // Names what is on the screen. A new value mounts a new scroller and is passed to the shield
  // against double presses. Opening a cover adds its kind; closing it gives the former value
  // again, and the scroller starts at the offset kept for that settings page. Offsets under a
  // cover aren't kept, or they would overwrite the page's own.
  const place = `${keyOf(visit)} ${settingsPage} ${cover}`;
  return (
    <>
      <Scroller
        // Begins at the top of each page.
        key={place}
        // After a look at something within the page, it is where it was before.
        startsAt={cover ? 0 : offsetsOf(visit).get(settingsPage)}
        onMoved={(offset) => !cover && offsetsOf(visit).set(settingsPage, offset)}
        style={styles.fill}
        contentContainerStyle={[styles.content, compact && styles.compact]}
      >
        {isMoreOpen && more.length > 0 ? (
          <MoreDestinations />
        ) : (
          <>
            {area === 'cr' && (
              <Text variant="title" testID="kelbo-destination-title">
                {destination}
              </Text>
            )}
            <Page />
          </>
        )}
      </Scroller>
      <DoublePressShield page={place} />
    </>
  );
}

/** How far the pages of a visit were scrolled. */
const offsetsOf = pageState(() => new Map<string, number>());

/**
 * Gives each visit object a number, since an object can't be part of a text key. The map is weak,
 * so it doesn't keep old visits in memory.
 */
const keys = new WeakMap<object, number>();
let lastKey = 0;

/**
 * Goes by identity: the same object gets its number again, while two empty visits get different
 * ones, such as 1 and 2.
 */
function keyOf(visit: object): number {
  const key = keys.get(visit) ?? ++lastKey;
  keys.set(visit, key);
  return key;
}

/** The page of the destination, or what is selected in it. */
function Page() {
  const { workspace, acting, store, load } = useDesk();
  const rooms = useRoomScreens();
  const { area, destination } = useStore(workspace.store, ({ route }) => route);
  const selection = useDeskState((now) => now.selection);
  const refusal = useDeskState((now) => now.refusal);
  // Checked before anything else, so that neither a selection nor a page is drawn after a refusal.
  if (refusal) {
    return (
      <Empty
        icon="lock-closed-outline"
        title="Not open to you"
        detail={refusal}
        action="Try again"
        onPress={() => {
          // The new object makes this a new visit, so the scroller is mounted anew without an old
          // offset. The refusal is cleared before loading, which brings the page back in the
          // meantime.
          store.setState({ refusal: '', visit: {} });
          void load();
        }}
      />
    );
  }
  // A selection without a screen of its own falls through to the page, which shows it itself.
  const Selection = selection && selectionScreen(rooms, selection.kind);
  if (Selection) return createElement(Selection, { selection });
  const place = `${area} ${destination}` as const;
  // The first room with a page for the place wins, such as "cr Work". Pages under `capacityPages`
  // count only while the desk has an acting capacity, and a room's plain page goes before them.
  const Open = rooms
    .map(({ pages, capacityPages }) => pages?.[place] ?? (acting && capacityPages?.[place]))
    .find(Boolean);
  // Destinations that no room can show get the placeholder instead of an empty page.
  return createElement(Open ?? NotYet);
}

type Selections = NonNullable<RoomScreens['selections']>;

/** The compiler can't see that the kind of the selection is that of the screen. */
const selectionScreen = (rooms: readonly RoomScreens[], kind: keyof Selections) =>
  rooms.map(({ selections }) => selections?.[kind]).find(Boolean) as ComponentType<{
    selection: unknown;
  }> | null;

function NotYet() {
  const destination = useStore(useDesk().workspace.store, ({ route }) => route.destination);
  return (
    <PanelCard>
      <Text variant="strong">{destination}</Text>
      <Text variant="note" color="mutedText">
        The approved workspace destination is available. Transaction controls require the verified
        commercial-case APIs; no unverified action is presented as operational.
      </Text>
    </PanelCard>
  );
}

/**
 * `compact` comes after `content` in the scroller's styles, so it replaces the gap and the side
 * padding, while the padding above and below stays.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  notices: { gap: spacing.small, paddingVertical: 6, paddingHorizontal: spacing.gutter },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    paddingHorizontal: 14,
    paddingVertical: spacing.small,
    borderRadius: radii.medium,
  },
  banner: { gap: spacing.small, padding: 14, borderRadius: radii.medium },
  content: {
    gap: spacing.medium,
    paddingHorizontal: spacing.gutter,
    paddingTop: spacing.snug,
    paddingBottom: spacing.large,
  },
  compact: { gap: spacing.snug, paddingHorizontal: spacing.snug },
});

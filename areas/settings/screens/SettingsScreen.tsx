/*
 * Draws Settings as a single screen whose content follows `section` in the page's store: the menu,
 * or the entry of `sections` with that id. page.select moves between them, and the store's change
 * renders the screen again. The page reaches everything below through the Settings provider, and
 * the chosen colour through ThemeColors. Messages and progress come from the same store and hang
 * below the header.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { mixColours } from '@/base/mixColours';
import { useAddress } from '@/navigation/useAddress';
import { useBack } from '@/navigation/useBack';
import { useAppStore } from '@/store/appStore';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { CountHeader, useHeadersBelow } from '@/ui/OwnHeader';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { type Colors, darkColors, spacing, ThemeColors } from '@/ui/theme';
import { usePageTitle } from '@/ui/usePageTitle';
import type { ScreenColour } from '../screenColours';
import { sections } from './sections';
import { ConfirmOverlay } from './shell/ConfirmOverlay';
import { SettingsMenu } from './shell/SettingsMenu';
import { SettingsTabBoundary } from './shell/SettingsTabBoundary';
import { Settings, useSettingsPage } from './shell/useSettings';
import { WorkProgress } from './shell/WorkProgress';

/**
 * The surface is mixed from the chosen background, so cards and page change together. The other
 * colours stay those of darkColors.
 */
const colorsOf = ({ background }: ScreenColour): Colors => ({
  ...darkColors,
  background,
  surface: mixColours(background, darkColors.idleTab, 0.08),
});

/** Opens on a menu. A chosen section takes its place. */
export function SettingsScreen() {
  const page = useSettingsPage();
  // Without a selector, this follows the whole store: each change of it renders the screen again.
  const { section, colour, message, messageKind, progress } = useStore(page.store);
  const user = useAppStore((state) => state.user);
  // The card editor and the verification lead back here.
  useAddress(['bcgReturn'], ({ bcgReturn }) => {
    // Other values of bcgReturn leave the section as it is.
    if (bcgReturn === 'profile') page.select('profile');
  });

  // Undefined when no entry has this id. The header then shows the menu's title, without a way
  // back, and no section is drawn.
  const open = sections.find(({ id }) => id === section);
  usePageTitle(open?.title);
  // A section that brings its own header reports it through CountHeader, and this screen then
  // leaves its own out, so that there aren't two.
  const [hasOwnHeader, countHeader] = useHeadersBelow();
  // A section without isFor is open to everyone. If isFor refuses, the content isn't mounted, but
  // the header with its way back remains.
  const isAllowed = !open?.isFor || open.isFor(user);
  const header = (
    <View style={[styles.header, open && styles.low]}>
      {open ? (
        <>
          <Text variant="heading" numberOfLines={1}>{`Settings · ${open.title}`}</Text>
          <BackToMenu onPress={() => page.select('menu')} />
        </>
      ) : (
        <>
          <Text variant="title">Settings</Text>
          <Text color="mutedText">Manage your Orvanta OS</Text>
        </>
      )}
      <View style={styles.message}>
        {message !== '' && <Banner kind={messageKind} message={message} />}
        {progress && <WorkProgress {...progress} />}
      </View>
    </View>
  );
  // ConfirmOverlay stands beside the Screen, so the key that remounts the Screen for each section
  // doesn't touch it. It must stay inside both providers to get the page and the colours.
  return (
    <Settings value={page}>
      <ThemeColors value={colorsOf(colour)}>
        {/* Each section begins at its top. */}
        <Screen
          key={section}
          aboveTabs
          header={!hasOwnHeader && header}
          scrolls={!open?.fills}
          style={!open?.fills && styles.page}
        >
          {section === 'menu' && <SettingsMenu />}
          {open && isAllowed && (
            <SettingsTabBoundary
              tabName={open.title}
              onRecover={open.wayOut && (() => page.select(open.wayOut ?? 'menu'))}
            >
              <CountHeader value={countHeader}>
                <open.Content />
              </CountHeader>
            </SettingsTabBoundary>
          )}
        </Screen>
        <ConfirmOverlay />
      </ThemeColors>
    </Settings>
  );
}

/**
 * A component of its own, because hooks can't be called conditionally: it is mounted only while a
 * section is open, so useBack applies only then and the menu keeps the usual way back.
 */
function BackToMenu({ onPress }: { onPress: () => void }) {
  useBack(onPress);
  return (
    <Button
      compact
      kind="link"
      icon="chevron-back"
      label="Back to Settings"
      onPress={onPress}
      style={styles.back}
    />
  );
}

/**
 * `message` hangs from the header's lower edge and takes up no room. The header's zIndex keeps it
 * above the section, and without pointerEvents 'none' it would catch taps meant for the rows
 * beneath.
 */
const styles = StyleSheet.create({
  header: {
    zIndex: 1,
    paddingTop: spacing.snug,
    paddingBottom: spacing.medium,
    paddingHorizontal: spacing.gutter,
  },
  low: { paddingTop: spacing.small, paddingBottom: 0 },
  back: { alignSelf: 'flex-start', marginTop: -spacing.small, marginLeft: -spacing.medium },
  // Over the section: its rows must not move from under the finger.
  message: {
    position: 'absolute',
    top: '100%',
    left: spacing.gutter,
    right: spacing.gutter,
    gap: spacing.small,
    pointerEvents: 'none',
  },
  page: { gap: 10, paddingBottom: spacing.huge },
});

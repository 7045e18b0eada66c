/*
 * Builds the bottom tab bar from one table of routes. The layout starts the watch that writes the
 * unread count, but does not read the count itself: the badge and the chat button subscribe to it,
 * so a new message redraws those two and not the whole navigator.
 */
import { Tabs, usePathname } from 'expo-router';
import { PlatformPressable } from 'expo-router/react-navigation';
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { screenLayout } from '@/navigation/screenLayout';
import { orvantaTabBarStyle } from '@/navigation/tabBarStyle';
import { CountBadge } from '@/ui/CountBadge';
import { sizes, spacing, useColors } from '@/ui/theme';
import { type TabLook, TabTile } from './TabTile';
import { useUnreadCount, useUnreadWatch } from './unreadCount';

/** In the order of the bar. Routes with null have no button. */
const tabs: Record<string, TabLook | null> = {
  index: { label: 'Dashboard', icon: 'grid', color: 'home' },
  comms: { label: 'Chat', icon: 'chatbubbles', color: 'accent' },
  messages: null,
  calls: null,
  contacts: null,
  services: { label: 'Services', icon: 'apps', color: 'services' },
  settings: { label: 'Settings', icon: 'settings', color: 'settings' },
};

/** Routes that notifications open, and that belong to the Chat tab. */
const chatPaths = ['/messages', '/calls', '/contacts'];

/**
 * With isAround the tile looks open although the navigator's focus is on another route; this keeps
 * Chat lit on '/calls', for example.
 */
const optionsOf = (look: TabLook, isAround = false, badge?: ReactNode) => ({
  title: look.label,
  tabBarAccessibilityLabel: look.label,
  tabBarIcon: ({ focused }: { focused: boolean }) => (
    <TabTile {...look} isOpen={focused || isAround} badge={badge} />
  ),
});

const UnreadBadge = () => <CountBadge count={useUnreadCount() ?? 0} />;

function ChatButton(props: ComponentProps<typeof PlatformPressable>) {
  const count = useUnreadCount();
  const label = props['aria-label'];
  // With 3 unread, "Chat" is read out as "Chat, 3 unread"; 0 and undefined add nothing. The label
  // follows the spread because it has to replace the one in props.
  return <PlatformPressable {...props} aria-label={count ? `${label}, ${count} unread` : label} />;
}

/**
 * The tabBarButton option is a render function, so the hook sits in a component that this returns.
 */
const chatButton = (props: ComponentProps<typeof PlatformPressable>) => <ChatButton {...props} />;

export function TabLayout() {
  const { background } = useColors();
  const { bottom } = useSafeAreaInsets();
  useUnreadWatch();
  const isInChats = chatPaths.includes(usePathname());
  const options = (name: string, look: TabLook) =>
    name === 'comms'
      ? { ...optionsOf(look, isInChats, <UnreadBadge />), tabBarButton: chatButton }
      : optionsOf(look);
  // Routes without a button are listed as well: Expo Router gives a route that is not listed a
  // default tab.
  return (
    <Tabs
      screenLayout={screenLayout}
      screenOptions={{
        headerShown: false,
        sceneStyle: { backgroundColor: background },
        tabBarShowLabel: false,
        tabBarItemStyle: styles.item,
        tabBarIconStyle: styles.icon,
        tabBarStyle: orvantaTabBarStyle(bottom),
      }}
    >
      {Object.entries(tabs).map(([name, look]) => (
        <Tabs.Screen key={name} name={name} options={look ? options(name, look) : { href: null }} />
      ))}
    </Tabs>
  );
}

/**
 * The icon slot fills the item, since the tile drawn in it also holds the label and the badge.
 */
const styles = StyleSheet.create({
  item: { height: sizes.tabBar - 2 * spacing.tiny, padding: 0 },
  icon: { width: '100%', height: '100%' },
});

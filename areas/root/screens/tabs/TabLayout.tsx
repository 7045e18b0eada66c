import { Tabs, usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { watchUnreadCount } from '@/areas/conversations/unreadCount';
import { screenLayout } from '@/navigation/screenLayout';
import { orvantaTabBarStyle } from '@/navigation/tabBarStyle';
import { useOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { sizes, spacing, useColors } from '@/ui/theme';
import { type TabLook, TabTile } from './TabTile';
import { UnreadCount } from './UnreadCount';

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

/** Keeps the last count while offline. */
function useUnreadCount(): number {
  const userId = useAppStore((state) => state.user?.ovUserId ?? '');
  const isOnline = useOnlineAccess();
  const [counted, setCounted] = useState({ userId, count: 0 });
  useEffect(() => {
    if (!userId || !isOnline) return;
    return watchUnreadCount(userId, (count) => setCounted({ userId, count }));
  }, [userId, isOnline]);
  return counted.userId === userId ? counted.count : 0;
}

const optionsOf = (look: TabLook, count = 0, isAround = false) => ({
  title: look.label,
  tabBarAccessibilityLabel: count ? `${look.label}, ${count} unread` : look.label,
  tabBarIcon: ({ focused }: { focused: boolean }) => (
    <TabTile {...look} isOpen={focused || isAround} count={count} />
  ),
});

export function TabLayout() {
  const { background } = useColors();
  const { bottom } = useSafeAreaInsets();
  const unreadCount = useUnreadCount();
  const isInChats = chatPaths.includes(usePathname());
  const options = (name: string, look: TabLook) =>
    name === 'comms' ? optionsOf(look, unreadCount, isInChats) : optionsOf(look);
  return (
    <UnreadCount value={unreadCount}>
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
          <Tabs.Screen
            key={name}
            name={name}
            options={look ? options(name, look) : { href: null }}
          />
        ))}
      </Tabs>
    </UnreadCount>
  );
}

const styles = StyleSheet.create({
  item: { height: sizes.tabBar - 2 * spacing.tiny, padding: 0 },
  icon: { width: '100%', height: '100%' },
});

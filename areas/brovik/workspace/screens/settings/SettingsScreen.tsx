/*
 * Draws the settings tab, which is either a menu or one page. The name in
 * businessForm.settingsPage decides: a row of the menu sets it, a page's way back sets it to a
 * name without a page, and the next drawing follows. Rooms can add both pages and rows, which are
 * merged with the ones listed here. Rows can also lead to other tabs, and then settingsPage stays
 * as it is.
 */
import { createElement } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { businessForm } from '../../business/business';
import { openTab } from '../../frame';
import { type SettingsRow, useRoomScreens } from '../roomScreens';
import { useSlice, useWorkspace } from '../useWorkspace';
import { WorkspacePage } from '../WorkspacePage';
import { BusinessSettingsScreen } from './BusinessSettingsScreen';

/**
 * A row names either a tab or a page to open. A page that no room provides keeps its row out of
 * the menu: 'measurementSetup' isn't among this screen's own pages, so that row appears only with
 * a room that brings it. Titles serve as React keys and must differ within a group.
 */
const ownRows: readonly SettingsRow[] = [
  {
    group: 'Business',
    title: 'Business Profile',
    subtitle: 'Manage your business information',
    icon: 'storefront-outline',
    tint: 'mint',
    page: 'businessProfile',
  },
  {
    group: 'Business',
    title: 'Notification Preferences',
    subtitle: 'Manage your notification settings',
    icon: 'notifications-outline',
    tint: 'sand',
    tab: 'notifications',
  },
  {
    group: 'Operations',
    title: 'Orders',
    subtitle: 'Manage and track orders',
    icon: 'cube-outline',
    tint: 'sand',
    tab: 'businessOrders',
  },
  {
    group: 'Operations',
    title: 'Clients',
    subtitle: 'Manage your clients',
    icon: 'people-outline',
    tint: 'blue',
    tab: 'clients',
  },
  {
    group: 'Operations',
    title: 'Measurement Setup',
    subtitle: 'Add, edit, and delete tailoring measurement fields',
    icon: 'resize-outline',
    tint: 'sage',
    page: 'measurementSetup',
  },
  {
    group: 'Operations',
    title: 'Catalog',
    subtitle: 'Manage your completed-work portfolio',
    icon: 'images-outline',
    tint: 'mauve',
    tab: 'catalog',
  },
  {
    group: 'Operations',
    title: 'Production',
    subtitle: 'Track production and workflow',
    icon: 'construct-outline',
    tint: 'rose',
    tab: 'production',
  },
  {
    group: 'Operations',
    title: 'Invoices',
    subtitle: 'Invoice administration reset',
    icon: 'receipt-outline',
    tint: 'sage',
    tab: 'invoices',
  },
];

/** The settings tab: its menu, or the page that was opened last. */
export function SettingsScreen() {
  const rooms = useRoomScreens();
  const name = useSlice(businessForm, (now) => now.settingsPage);
  // Rooms without pages give undefined, which Object.assign skips. For equal names the later room
  // wins, even over 'businessProfile' here.
  const pages = Object.assign(
    { businessProfile: BusinessSettingsScreen },
    ...rooms.map(({ settingsPages }) => settingsPages),
  );
  // Asks for own properties only, so a name such as 'toString', which each object inherits, isn't
  // taken for a page. An unknown name, 'menu' among them, leads to the menu.
  return Object.hasOwn(pages, name) ? (
    createElement(pages[name])
  ) : (
    <SettingsMenu pages={Object.keys(pages)} />
  );
}

/**
 * Gets the names of the pages that exist, in order to leave out rows that would lead nowhere.
 */
function SettingsMenu({ pages }: { pages: readonly string[] }) {
  const workspace = useWorkspace();
  const rooms = useRoomScreens();
  // Own rows come first, then those of the rooms in their order. Rows without a page pass the
  // filter unchecked, since they lead to a tab.
  const rows = [...ownRows, ...rooms.flatMap(({ settings = [] }) => settings)].filter(
    ({ page }) => !page || pages.includes(page),
  );
  // A tab takes precedence if a row should have both.
  const open = ({ tab, page }: SettingsRow) => {
    if (tab) openTab(workspace, tab);
    else businessForm.change(workspace, { settingsPage: page });
  };
  // Just these two groups are drawn, so a row with another group wouldn't appear. The index counts
  // within the filtered group, which leaves the first row of each card without a separator.
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">Brovik Manager Settings</Text>
        <Text variant="note" color="mutedText">
          Manage business, operations, billing, and support.
        </Text>
      </View>
      {(['Business', 'Operations'] as const).map((group) => (
        <View key={group} style={styles.group}>
          <SectionLabel>{group}</SectionLabel>
          <Card padded={false}>
            {rows
              .filter((row) => row.group === group)
              .map((row, index) => (
                <ListRow
                  key={row.title}
                  inset
                  chevron
                  separator={index > 0}
                  title={row.title}
                  note={row.subtitle}
                  leading={<IconTile icon={row.icon} tint={row.tint} />}
                  onPress={() => open(row)}
                />
              ))}
          </Card>
        </View>
      ))}
      <Text variant="caption" color="mutedText" style={styles.version}>
        v0.1.32
      </Text>
    </WorkspacePage>
  );
}

const styles = StyleSheet.create({
  group: { gap: spacing.small },
  version: { textAlign: 'center' },
});

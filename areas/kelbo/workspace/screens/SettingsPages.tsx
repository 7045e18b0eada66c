/*
 * Builds the settings screens of the two areas from what the rooms contribute. In one area a
 * single page shows at a time, picked by the `settingsPage` key in the desk's store, with a menu
 * when no page matches. In the other, the panels of all rooms are stacked on one page, followed by
 * fixed content.
 */
import { createElement } from 'react';

import { Text } from '@/ui/Text';
import { AppearancePage } from './AppearancePage';
import { Heading, PanelCard, Row, Section, Surface } from './kit';
import { useRoomScreens } from './roomScreens';
import { useDesk, useDeskState } from './useDesk';

/** The settings of Business & Networks: a menu, and the pages of the rooms. */
export function NetworkSettings() {
  const { store } = useDesk();
  const settingsPage = useDeskState((now) => now.settingsPage);
  // Rooms without `settingsPages`, or without this key, yield undefined and are skipped. If two
  // rooms register the same key, the one earlier in the list wins. With no match `Page` is
  // undefined and the menu below is rendered.
  const Page = useRoomScreens()
    .map(({ settingsPages }) => settingsPages?.[settingsPage])
    .find(Boolean);
  if (Page) {
    return (
      <>
        <Text variant="note" color="mutedText">
          Settings
        </Text>
        {createElement(Page)}
      </>
    );
  }
  // Returns a handler instead of setting the state itself, because `open('business')` is evaluated
  // while rendering.
  const open = (page: string) => () => store.setState({ settingsPage: page });
  return (
    <>
      <Heading title="Settings" subtitle="Manage your business identity and workspace." />
      <Section title="Business" />
      <Surface>
        <Row
          icon="business-outline"
          title="Business Profile"
          detail="Applications, businesses and credentials"
          onPress={open('business')}
        />
      </Surface>
      <Section title="Workspace" />
      <Surface>
        <Row
          icon="color-palette-outline"
          title="Appearance & Workspace"
          detail="Themes, layout and dashboard preferences"
          onPress={open('appearance')}
        />
      </Surface>
    </>
  );
}

/** The settings of Clients & Relations, all on one page. */
export function ClientSettings() {
  // Rooms that have no `clientSettings` add an empty array, which `flatMap` drops, so the panels
  // keep the order of the rooms.
  const panels = useRoomScreens().flatMap(({ clientSettings }) => clientSettings ?? []);
  return (
    <>
      {panels.map((Panel, index) => (
        // The list never changes, and minified components have no names of their own.
        <Panel key={String(index)} />
      ))}
      <PanelCard>
        <Text variant="strong">Acting capacity</Text>
        <Text variant="note" color="mutedText">
          Choose Personal, Professional or Authorized Business Representative from Act As on Choose
          Module. Orvanta checks business permissions for each action.
        </Text>
      </PanelCard>
      <AppearancePage />
    </>
  );
}

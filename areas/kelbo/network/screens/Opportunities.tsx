/*
 * Lists the open opportunities of the desk with a search over them. The search text lives in this
 * component and the list is filtered anew in each render, so no filtered copy has to be kept in
 * step. The board at the top counts the whole list, while the cards below show what the search
 * leaves. An empty result is explained in one of two ways, depending on whether something was
 * searched for.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { SearchField } from '@/ui/SearchField';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { openDestination } from '../../workspace/desk';
import {
  Empty,
  Heading,
  Loaded,
  PanelCard,
  Section,
  TintedIcon,
} from '../../workspace/screens/kit';
import { useCounter, useDesk, useDeskState } from '../../workspace/screens/useDesk';
import { matches } from '../matches';

/**
 * Cards here have no press handler: a listing is read in place, with its description in full.
 */
export function Opportunities() {
  const desk = useDesk();
  // Local state, so the search is gone once this page is unmounted.
  const [search, setSearch] = useState('');
  const opportunities = useDeskState((now) => now.opportunities);
  // Applied to the full list, not to the found ones, so the number on the board stays put while
  // somebody types.
  const counted = useCounter('Opportunities');
  // Title, category and description are searched. The status is shown on the card but is not
  // passed on, so typing a status finds nothing by it.
  const found = opportunities.filter(({ title, category, description }) =>
    matches(search, title, category, description),
  );
  // When no card is left, a search text offers "Clear search", which brings the whole list back.
  // Without one the list itself is empty, and the way on is to Discover. Both stand inside Loaded,
  // together with the cards.
  return (
    <>
      <Heading title="Opportunities" subtitle="Explore open commercial engagements." />
      <PanelCard style={styles.board}>
        <TintedIcon icon="briefcase-outline" tint="pending" />
        <View style={styles.fill}>
          <Text variant="strong">Opportunity board</Text>
          <Text variant="note" color="mutedText">
            Available commercial listings
          </Text>
        </View>
        <Text variant="figure">{counted(opportunities.length)}</Text>
      </PanelCard>
      <SearchField placeholder="Search opportunities" value={search} onChangeText={setSearch} />
      <Section title="Open listings" />
      <Loaded section="Opportunities">
        {found.map(({ id, category, status, title, description }) => (
          <PanelCard key={id}>
            <Text variant="caption" color="pending">
              {`${category || 'Commercial opportunity'} · ${status || 'Status unavailable'}`}
            </Text>
            <Text variant="strong">{title || 'Opportunity'}</Text>
            {description !== '' && (
              <Text variant="note" color="softText">
                {description}
              </Text>
            )}
          </PanelCard>
        ))}
        {found.length === 0 &&
          (search ? (
            <Empty
              icon="search-outline"
              title="No matching opportunities"
              detail="Try a different search."
              action="Clear search"
              onPress={() => setSearch('')}
            />
          ) : (
            <Empty
              icon="briefcase-outline"
              title="No open opportunities"
              detail="New commercial listings will appear here when published."
              action="Explore businesses"
              onPress={() => openDestination(desk, 'Discover')}
            />
          ))}
      </Loaded>
    </>
  );
}

/**
 * The text column takes the room between the icon and the number, and minWidth 0 lets it shrink so
 * that long text does not push the number out.
 */
const styles = StyleSheet.create({
  board: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0, gap: spacing.tiny / 2 },
});

/*
 * Lists the visible modules with a search field, inside the layer that can cover them with the
 * wallet. The search text filters and ranks the catalogue, and each module found is paired with
 * its record to make a card. Whether the screen is in view is passed both to the records hook and
 * to the wallet layer.
 */
import { useFocusEffect, useIsFocused, useLocalSearchParams, useNavigation } from 'expo-router';
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { EmptyState } from '@/ui/EmptyState';
import { Screen } from '@/ui/Screen';
import { SearchField } from '@/ui/SearchField';
import { SpokenCount } from '@/ui/SpokenCount';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { searchModules } from '../moduleSearch';
import { isOrvantaModuleVisible, ORVANTA_SERVICE_MODULES } from '../serviceModules';
import { ServiceModuleCard } from './ServiceModuleCard';
import { useModuleRecords } from './useModuleRecords';
import { WalletLayer } from './WalletLayer';

/**
 * Worked out once, when the code is loaded, so visibility can't change while the app runs.
 */
const visibleModules = ORVANTA_SERVICE_MODULES.filter(isOrvantaModuleVisible);

/** A notification may open this screen with a search for Kelbo, which lasts until the person leaves. */
function useSearchText() {
  const { search } = useLocalSearchParams<{ search?: string }>();
  const navigation = useNavigation<{ setParams: (changes: { search: undefined }) => void }>();
  const [text, setText] = useState('');
  useFocusEffect(
    useCallback(() => {
      // Only this exact text is taken from the route; any other search parameter leaves the field
      // alone. Typing doesn't run the effect again, so it isn't overwritten.
      if (search !== 'Kelbo') return;
      setText(search);
      return () => {
        // Clears the field only if it still holds the notification's search; what the person typed
        // instead stays.
        setText((now) => (now === search ? '' : now));
        // Without this, the parameter would still be there on the next visit and fill the field
        // again.
        navigation.setParams({ search: undefined });
      };
    }, [search, navigation]),
  );
  return [text, setText] as const;
}

export function ServicesScreen() {
  // The tab may stay mounted after people leave it, so being in view has to be asked for
  // separately.
  const isInView = useIsFocused();
  const records = useModuleRecords(isInView);
  const [searchText, setSearchText] = useSearchText();
  const found = searchModules(visibleModules, searchText);
  return (
    <WalletLayer isInView={isInView} records={records}>
      <Screen
        aboveTabs
        style={styles.list}
        header={
          <View style={styles.header}>
            <Text variant="title">Services</Text>
            <Text color="mutedText">Find and open Orvanta modules</Text>
            <View style={styles.search}>
              <SearchField
                placeholder="Search services"
                value={searchText}
                onChangeText={setSearchText}
              />
              <SpokenCount query={searchText} count={found.length} />
            </View>
            <Text variant="label" color="mutedText">
              {found.length === 1 ? '1 service' : `${found.length} services`}
            </Text>
          </View>
        }
      >
        {found.map((module) => {
          // A module without a record gets no card. The record is looked up by id, since the
          // search has changed the order.
          const record = records.find(({ moduleId }) => moduleId === module.id);
          return record && <ServiceModuleCard key={module.id} module={module} record={record} />;
        })}
        {found.length === 0 && (
          <EmptyState
            icon="search"
            title="No matching service"
            note="Try a service name or category."
          />
        )}
      </Screen>
    </WalletLayer>
  );
}

const styles = StyleSheet.create({
  header: { paddingTop: spacing.snug, paddingHorizontal: spacing.gutter },
  search: { marginTop: spacing.medium, marginBottom: spacing.gutter },
  list: { gap: spacing.snug, paddingTop: 10 },
});

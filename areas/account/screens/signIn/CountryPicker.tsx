/*
 * Lets somebody search a list of countries in a sheet and pick one. The typed text is kept here as
 * state, and findCountries turns it into the rows on each render, so there is no filtered copy to
 * keep in step. A press on a row hands the country to the parent and then closes; the parent owns
 * both the visibility and the selection.
 */
import { useState } from 'react';
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SearchField } from '@/ui/SearchField';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing, ThemeColors, useColors } from '@/ui/theme';
import { type Country, findCountries } from '../../signIn/countries';

interface CountryPickerProps {
  visible: boolean;
  selected: Country;
  /**
   * Called before onClose, also when the pressed country is already the selected one.
   */
  onSelect: (country: Country) => void;
  onClose: () => void;
}

export function CountryPicker({ visible, selected, onSelect, onClose }: CountryPickerProps) {
  const colors = useColors();
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [search, setSearch] = useState('');
  // A pressed row and the sheet's own onClose both come through here. The search lives in this
  // component, so without the reset, a parent that keeps the picker mounted would show the old
  // search at the next opening.
  const close = () => {
    setSearch('');
    onClose();
  };

  function renderCountry(country: Country, index: number) {
    // Compares codes, not objects, so it also holds for an equal country from another array.
    // Dialling codes wouldn't do: several countries share +1.
    const isSelected = country.code === selected.code;
    return (
      <View style={isSelected && { backgroundColor: colors.raised }}>
        <ListRow
          accessibilityRole="radio"
          aria-checked={isSelected}
          title={country.name}
          leading={
            <Text aria-hidden variant="title">
              {country.flag}
            </Text>
          }
          trailing={
            <>
              <Text color="mutedText">{country.dial}</Text>
              {isSelected && <Icon name="checkmark" size={20} color="accent" />}
            </>
          }
          separator={index > 0}
          onPress={() => {
            onSelect(country);
            close();
          }}
        />
      </View>
    );
  }

  return (
    <Sheet visible={visible} title="Select Country" padded={false} scrolls={false} onClose={close}>
      <View style={styles.search}>
        {/* The field's usual colour is that of the sheet. */}
        <ThemeColors value={{ ...colors, surface: colors.raised }}>
          <SearchField autoFocus placeholder="Search..." value={search} onChangeText={setSearch} />
        </ThemeColors>
      </View>
      <FlatList
        data={findCountries(search)}
        keyExtractor={({ code }) => code}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item, index }) => renderCountry(item, index)}
        ListEmptyComponent={<EmptyState icon="search" title={`No country matches “${search}”`} />}
        // As high as the sheet allows, so that the field doesn't move while somebody types.
        style={{ height }}
        contentContainerStyle={{ paddingBottom: bottom + spacing.medium }}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({
  search: { marginBottom: spacing.small, marginHorizontal: spacing.gutter },
});

/*
 * Shows a searchable list of countries in a sheet. The search text lives here and filters the list
 * as it changes, while the caller holds the selection and the visibility. Picking a row reports
 * the country and then closes; dismissing the sheet closes without a report.
 */
import { useState } from 'react';
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';

import { findPhoneCountries, type PhoneCountry } from '@/base/phoneCountries';
import { EmptyState } from '../EmptyState';
import { Icon } from '../Icon';
import { SearchField } from '../SearchField';
import { Sheet } from '../Sheet';
import { Text } from '../Text';
import { spacing, ThemeColors, useColors } from '../theme';
import { RadioRow } from './Radio';

interface CountryPickerProps<Country> {
  visible: boolean;
  /**
   * Names must be unique: they are the keys of the rows and decide which one is marked.
   */
  countries: readonly Country[];
  selected?: Country;
  onSelect: (country: Country) => void;
  onClose: () => void;
  placeholder?: string;
}

/** A country, found by its name or code. */
export function CountryPicker<Country extends PhoneCountry>({
  visible,
  countries,
  selected,
  onSelect,
  onClose,
  placeholder = 'Search country...',
}: CountryPickerProps<Country>) {
  const colors = useColors();
  // The height of the window, given to the list as more than it can need, so that the sheet's
  // limit sets its size.
  const { height } = useWindowDimensions();
  const [search, setSearch] = useState('');
  // This component stays mounted while the sheet is hidden, so the search has to be emptied by
  // hand. Otherwise the next opening would start with the old filter.
  const close = () => {
    setSearch('');
    onClose();
  };

  function renderCountry(country: Country, index: number) {
    // Compared by name, because dialling codes can be shared: the United States and Canada both
    // have +1. Without a selection nothing matches.
    const isSelected = country.name === selected?.name;
    return (
      <View style={isSelected && { backgroundColor: colors.raised }}>
        <RadioRow
          isChosen={isSelected}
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
            // The caller gets `onSelect` first and `onClose` second, so it needn't close the
            // picker itself.
            onSelect(country);
            close();
          }}
        />
      </View>
    );
  }

  // The sheet's own scrolling is off because the list scrolls. Taps reach the rows while the
  // keyboard is up, so one press is enough to pick a country.
  return (
    <Sheet visible={visible} title="Select Country" padded={false} scrolls={false} onClose={close}>
      <View style={styles.search}>
        {/* The field's usual colour is that of the sheet. */}
        <ThemeColors value={{ ...colors, surface: colors.raised }}>
          <SearchField
            autoFocus
            placeholder={placeholder}
            value={search}
            onChangeText={setSearch}
          />
        </ThemeColors>
      </View>
      <FlatList
        data={findPhoneCountries(countries, search)}
        keyExtractor={({ name }) => name}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item, index }) => renderCountry(item, index)}
        ListEmptyComponent={<EmptyState icon="search" title={`No country matches “${search}”`} />}
        // As high as the sheet allows, so that the field doesn't move while somebody types.
        style={{ height }}
        contentContainerStyle={{ paddingBottom: spacing.medium }}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({
  search: { marginBottom: spacing.small, marginHorizontal: spacing.gutter },
});

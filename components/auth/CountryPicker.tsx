/*
 * Shows a sheet with a search field above the countries that fit the typed text, and hands the
 * chosen one to the caller. The search text lives here, while the caller decides whether the sheet
 * is visible and which country is selected. Dismissing the sheet and choosing a country both go
 * through the same closing step.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { type Country, findCountries } from '@/lib/auth/countries';
import { Icon } from '../ui/Icon';
import { ListRow } from '../ui/ListRow';
import { SearchField } from '../ui/SearchField';
import { Sheet } from '../ui/Sheet';
import { Text } from '../ui/Text';
import { spacing, ThemeColors, useColors } from '../ui/theme';

interface CountryPickerProps {
  visible: boolean;
  selected: Country;
  onSelect: (country: Country) => void;
  /**
   * Also called after a choice, right behind onSelect, so it does not mean that the person gave
   * up.
   */
  onClose: () => void;
}

export function CountryPicker({ visible, selected, onSelect, onClose }: CountryPickerProps) {
  const colors = useColors();
  const [search, setSearch] = useState('');
  // The component can stay mounted while its sheet is hidden, so without the reset the old search
  // would still be there at the next opening.
  const close = () => {
    setSearch('');
    onClose();
  };
  return (
    <Sheet visible={visible} title="Select Country" padded={false} onClose={close}>
      <View style={styles.search}>
        {/* The sheet has the field's usual colour. */}
        <ThemeColors value={{ ...colors, surface: colors.raised }}>
          <SearchField autoFocus placeholder="Search..." value={search} onChangeText={setSearch} />
        </ThemeColors>
      </View>
      {findCountries(search).map((country, index) => {
        // Compared by code, since several countries can share a dialling code such as +1.
        const isSelected = country.code === selected.code;
        return (
          <View key={country.code} style={isSelected && { backgroundColor: colors.raised }}>
            <ListRow
              title={country.name}
              leading={<Text variant="title">{country.flag}</Text>}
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
      })}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  search: { marginBottom: spacing.small, marginHorizontal: spacing.gutter },
});

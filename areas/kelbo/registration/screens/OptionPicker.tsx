/*
 * Lets somebody pick one answer from a list through a button that opens a sheet with a search
 * field. `OptionPicker` keeps whether the sheet is open, and `Options` keeps the search text and
 * filters the list by it. The answer belongs to the caller: a press closes the sheet and reports
 * the value, and the button shows it once it comes back as `chosen`.
 */
import { useState } from 'react';
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';

import type { FormChoice } from '@/contract/kelbo/forms';
import { EmptyState } from '@/ui/EmptyState';
import { FieldButton } from '@/ui/forms/FieldButton';
import { RadioRow } from '@/ui/forms/Radio';
import { SearchField } from '@/ui/SearchField';
import { Sheet } from '@/ui/Sheet';
import { spacing, ThemeColors, useColors } from '@/ui/theme';

interface OptionPickerProps {
  label: string;
  placeholder: string;
  /**
   * Each `value` has to be unique, as it is the key of its row in the list and what `chosen` is
   * matched against.
   */
  choices: readonly FormChoice[];
  chosen: string;
  disabled: boolean;
  onChoose: (value: string) => void;
}

/** A field for one of many answers, found by typing. */
export function OptionPicker({ choices, chosen, onChoose, ...field }: OptionPickerProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <FieldButton
        {...field}
        // An answer that is no longer offered shows as it was stored.
        value={choices.find(({ value }) => value === chosen)?.label ?? chosen}
        onPress={() => setOpen(true)}
      />
      <Sheet
        visible={isOpen}
        title={field.label}
        padded={false}
        scrolls={false}
        onClose={() => setOpen(false)}
      >
        <Options
          choices={choices}
          chosen={chosen}
          onChoose={(value) => {
            setOpen(false);
            onChoose(value);
          }}
        />
      </Sheet>
    </>
  );
}

type OptionsProps = Pick<OptionPickerProps, 'choices' | 'chosen' | 'onChoose'>;

function Options({ choices, chosen, onChoose }: OptionsProps) {
  const colors = useColors();
  // The hook renders again when the window changes size, so the list's height follows a rotation.
  const { height } = useWindowDimensions();
  const [search, setSearch] = useState('');
  // Case and outer spaces don't matter, and a match may stand anywhere in the label: " LAN" finds
  // both "Finland" and "Poland". An empty search is contained in every label, so the whole list
  // shows at first.
  const wanted = search.trim().toLowerCase();
  return (
    <>
      <View style={styles.search}>
        {/* The field's usual colour is that of the sheet. */}
        <ThemeColors value={{ ...colors, surface: colors.raised }}>
          <SearchField
            autoFocus
            accessibilityLabel="Search options"
            placeholder="Search..."
            value={search}
            onChangeText={setSearch}
          />
        </ThemeColors>
      </View>
      <FlatList
        data={choices.filter(({ label }) => label.toLowerCase().includes(wanted))}
        keyExtractor={({ value }) => value}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item: { value, label }, index }) => (
          <RadioRow
            inset
            title={label}
            isChosen={value === chosen}
            separator={index > 0}
            onPress={() => onChoose(value)}
          />
        )}
        ListEmptyComponent={<EmptyState icon="search" title={`Nothing matches “${search}”`} />}
        // As high as the sheet allows, so that the field doesn't move while somebody types.
        style={{ height }}
        contentContainerStyle={{ paddingBottom: spacing.medium }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  search: { marginBottom: spacing.small, marginHorizontal: spacing.gutter },
});

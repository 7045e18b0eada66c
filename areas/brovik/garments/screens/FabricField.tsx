/*
 * Lets a form take a fabric from the shared library or a name of the person's own. The field keeps
 * only whether its sheet is open; the value belongs to the form, which learns of a choice through
 * `onPick`. Inside the sheet the search text is local, and both the custom row and the library's
 * rows report through the same callback, which closes the sheet first.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { EmptyState } from '@/ui/EmptyState';
import { FieldButton } from '@/ui/forms/FieldButton';
import { ListRow } from '@/ui/ListRow';
import { LoadingState } from '@/ui/LoadingState';
import { SearchField } from '@/ui/SearchField';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { isCustomFabric, matchingFabrics } from '../library';
import { useLibrary } from './useLibrary';

interface FabricFieldProps {
  value: string;
  /** `id` is "" for a name that the library doesn't have. */
  onPick: (fabric: { id: string; name: string }) => void;
  /** What a custom name is for. */
  usedFor?: 'order/request' | 'Catalog entry';
  disabled?: boolean;
}

/** Chooses a fabric from the shared library, or takes the name that was typed. */
export function FabricField({ value, onPick, usedFor, disabled }: FabricFieldProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <FieldButton
        label="Fabric Type"
        value={value}
        placeholder="Select fabric type"
        disabled={disabled}
        onPress={() => setOpen(true)}
      />
      <Sheet
        visible={isOpen}
        title="Orvanta Fabric Library"
        padded={false}
        onClose={() => setOpen(false)}
      >
        <Fabrics
          usedFor={usedFor}
          value={value}
          onPick={(fabric) => {
            setOpen(false);
            onPick(fabric);
          }}
        />
      </Sheet>
    </>
  );
}

function Fabrics({ value, onPick, usedFor = 'order/request' }: FabricFieldProps) {
  // Only the starting text: the list opens narrowed to the current fabric, and typing changes
  // nothing in the form until a row is pressed. An empty value lists the library from its
  // beginning.
  const [search, setSearch] = useState(value);
  const { entries: fabrics, isLoading, notice } = useLibrary('fabrics');
  const custom = search.trim();
  // The custom row is judged by the whole library, not by the rows shown, so a fabric beyond the
  // limit of 80 isn't offered as custom. With an alias "Wax Print", typing "Wax" shows both the
  // custom row and the match. While the library is empty, any text that isn't blank can be used,
  // so a failed load doesn't block the form.
  return (
    <>
      <Text variant="note" color="mutedText" style={styles.line}>
        {`Database-backed · ${fabrics.length} active fabrics`}
      </Text>
      <View style={styles.search}>
        <SearchField
          autoFocus
          value={search}
          placeholder="Search fabric name or alias"
          onChangeText={setSearch}
        />
      </View>
      {isLoading && <LoadingState label="Loading Fabric Library…" />}
      {notice !== '' && <EmptyState icon="color-palette-outline" title={notice} />}
      {isCustomFabric(fabrics, search) && (
        <ListRow
          title={`Use “${custom}” as custom fabric`}
          note={`Custom name for this ${usedFor}`}
          onPress={() => onPick({ id: '', name: custom })}
        />
      )}
      {matchingFabrics(fabrics, search).map(({ id, name, aliases }, index) => (
        <ListRow
          key={id}
          separator={index > 0}
          title={name}
          note={aliases.length ? `Aliases: ${aliases.join(', ')}` : undefined}
          onPress={() => onPick({ id, name })}
        />
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: spacing.gutter, paddingBottom: spacing.small },
  search: { paddingHorizontal: spacing.gutter, paddingBottom: spacing.small },
});

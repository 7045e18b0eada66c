/*
 * Lets a person search the currencies and pick one from a radio group. The search text and the
 * chosen code both live in the finance form, so they outlast this list when another tab takes its
 * place. Typing sets the search, which filters the rows again through findCurrencies, and a press
 * sets the currency, which moves the highlight. A pick changes the form alone; saving is a
 * separate step outside the list.
 */
import { FlatList, Keyboard, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { type Currency, findCurrencies } from '@/base/currencies';
import { RadioRow } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { SearchField } from '@/ui/SearchField';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, useColors } from '@/ui/theme';
import { financeForm } from '../../finance/globalFinance';
import { useSettings } from '../shell/useSettings';

/**
 * The rows depend on the chosen code as well as on the data, and extraData tells the list so;
 * without it a pick that leaves the data alone might not redraw them.
 */
export function CurrencyList({ isFixed }: { isFixed: boolean }) {
  const form = financeForm(useSettings());
  // The two are independent: a search that leaves out the chosen currency hides its row but does
  // not unset it.
  const { search, currency: chosen } = useStore(form);
  return (
    <>
      <SectionLabel>Currency</SectionLabel>
      <Text variant="note" color="mutedText">
        Orders, invoices and the market stay in naira, whatever is chosen here.
      </Text>
      <SearchField
        placeholder="Search currency..."
        value={search}
        onChangeText={(text) => form.setState({ search: text })}
      />
      <FlatList
        accessibilityRole="radiogroup"
        data={findCurrencies(search)}
        extraData={chosen}
        keyExtractor={({ code }) => code}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item, index }) => (
          <CurrencyRow
            currency={item}
            separator={index > 0}
            isChosen={item.code === chosen}
            isFixed={isFixed}
            onChoose={() => {
              // Persisting taps let the first press reach the row while the keyboard is up, so the
              // keyboard has to be put away by hand.
              Keyboard.dismiss();
              // Only the code is stored. Rows are compared by it and keyed by it, so it must be
              // unique in the list.
              form.setState({ currency: item.code });
            }}
          />
        )}
        style={styles.list}
        contentContainerStyle={styles.rows}
      />
    </>
  );
}

interface CurrencyRowProps {
  currency: Currency;
  /**
   * Set from index > 0: the first row has no line, the second and later ones do.
   */
  separator: boolean;
  isChosen: boolean;
  /** For those who may only look. */
  isFixed: boolean;
  onChoose: () => void;
}

/**
 * The tile is hidden from screen readers, as the title already gives the code and the name.
 */
function CurrencyRow({ currency, separator, isChosen, isFixed, onChoose }: CurrencyRowProps) {
  const colors = useColors();
  return (
    <View style={{ backgroundColor: isChosen ? colors.accentSoft : colors.surface }}>
      <RadioRow
        inset
        isChosen={isChosen}
        separator={separator}
        disabled={isFixed}
        title={`${currency.code} - ${currency.name}`}
        note={currency.symbol}
        color={isChosen ? 'accent' : 'text'}
        leading={
          <View aria-hidden style={[styles.tile, { backgroundColor: colors.raised }]}>
            <Text variant="label" color={isChosen ? 'accent' : 'softText'}>
              {currency.label}
            </Text>
          </View>
        }
        trailing={isChosen && <Icon name="checkmark" size={20} color="accent" />}
        onPress={onChoose}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, borderRadius: radii.large },
  // A short list has round corners of its own.
  rows: { overflow: 'hidden', borderRadius: radii.large },
  tile: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 38,
    height: 38,
    borderRadius: 12,
  },
});

/*
 * Lays out the terms of a bargain as plain facts or, when `typed` is given, as inputs. Two tables
 * of rows, prices and percentages, go through the same `fields` helper, with the caller's total
 * between them. Edits go straight to `onEdit`, so the typed text lives with the caller.
 */
import type { ReactNode } from 'react';

import { TermField } from '@/ui/forms/Terms';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { formatAmount } from '../../records/money/formatAmount';
import type { RequestTerms, TypedTerms } from '../terms';

interface TermFieldsProps {
  terms: RequestTerms;
  /** Null while nobody may change them. */
  typed: TypedTerms | null;
  onEdit: (edits: Partial<TypedTerms>) => void;
  /** Below the prices. */
  total: ReactNode;
  fabricLabel?: string;
}

/**
 * Without `applyVat`, the names left are those edited as text in a `TermField`.
 */
type TextTerm = Exclude<keyof TypedTerms, 'applyVat'>;

/** Prices, then what the business may draw before the delivery. */
export function TermFields({
  terms,
  typed,
  onEdit,
  total,
  fabricLabel = 'Tailor-Sourced Fabric Cost',
}: TermFieldsProps) {
  const { isMarket, hasFabric } = terms;
  // A share that isn't set reads as `0%`.
  const percent = (value: number | null) => `${value ?? 0}%`;
  const prices: [name: TextTerm, label: string, value: string, isShown: boolean][] = [
    ['price', isMarket ? 'Garment Price' : 'Labour Price', formatAmount(terms.price), true],
    ['fabricCost', fabricLabel, formatAmount(terms.fabricCost), hasFabric],
  ];
  // Market terms have no labour share, and the fabric share appears only along with the fabric
  // cost.
  const percents: typeof prices = [
    ['labourWithdrawal', 'Labour Withdrawal %', percent(terms.labourWithdrawal), !isMarket],
    ['fabricWithdrawal', 'Fabric Withdrawal %', percent(terms.fabricWithdrawal), hasFabric],
  ];
  const fields = (rows: typeof prices, unit: '₦' | '%') => {
    const shown = rows.filter(([, , , isShown]) => isShown);
    // The formatted values serve only here; inputs show the raw text from `typed`.
    if (!typed) return <Facts facts={shown.map(([, label, value]) => ({ label, value }))} />;
    return shown.map(([name, label]) => (
      <TermField
        key={name}
        label={label}
        unit={unit}
        value={typed[name]}
        onChangeText={(text) => onEdit({ [name]: text })}
      />
    ));
  };
  return (
    <>
      {fields(prices, '₦')}
      {total}
      {fields(percents, '%')}
      {!isMarket && (
        <Text variant="note" color="mutedText">
          The share of the price that the tailor gets before the delivery. The rest follows when the
          client has received the garment.
        </Text>
      )}
    </>
  );
}

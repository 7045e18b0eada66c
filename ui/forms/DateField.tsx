/*
 * Shows a day as a field and opens a calendar in a sheet to change it. The sheet works on a draft
 * of its own, so browsing months leaves the caller's value alone until the draft is confirmed.
 * Cancelling drops the draft, and removing the day is a separate callback.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { type Day, dayOf, typedDay } from '@/base/dates';
import { Button } from '../Button';
import { ButtonRow } from '../ButtonRow';
import { Sheet } from '../Sheet';
import { spacing } from '../theme';
import { Calendar } from './Calendar';
import type { Range } from './calendarMonths';
import { FieldButton } from './FieldButton';

/**
 * Either limit may be left out: the range then starts in 1900 or ends with December ten years from
 * now.
 */
interface DateFieldProps extends Partial<Range> {
  label: string;
  value: Day | null | undefined;
  onChange: (day: Day) => void;
  /** Takes the day away again. Without it, there has to be one. */
  onClear?: () => void;
}

/** A day, such as a due date. `earliest` and `latest` limit which one can be chosen. */
export function DateField({
  label,
  value,
  onChange,
  onClear,
  earliest = '1900-01-01',
  latest = `${new Date().getFullYear() + 10}-12-31`,
}: DateFieldProps) {
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  return (
    <>
      <FieldButton
        label={label}
        icon="calendar-outline"
        value={value ? typedDay(value) : ''}
        placeholder="DD/MM/YYYY"
        onPress={() => setOpen(true)}
      />
      <Sheet visible={isOpen} title={label} scrolls={false} onClose={close}>
        <DayChoice
          start={value || dayOf()}
          earliest={earliest}
          latest={latest}
          onCancel={close}
          onClear={
            value && onClear
              ? () => {
                  // Closes first, then reports, as confirming does too.
                  close();
                  onClear();
                }
              : undefined
          }
          onConfirm={(day) => {
            close();
            onChange(day);
          }}
        />
      </Sheet>
    </>
  );
}

/**
 * Unlike in the field, both limits are required here, as the defaults have been filled in by now.
 */
interface DayChoiceProps extends Range {
  start: Day;
  onConfirm: (day: Day) => void;
  onCancel: () => void;
  onClear?: () => void;
}

function DayChoice({ start, earliest, latest, onConfirm, onCancel, onClear }: DayChoiceProps) {
  // Moves the start into the range: with `earliest` "2024-05-10", a start of "2024-05-02" becomes
  // "2024-05-10". Days are compared as text, which works because year, month and day come in that
  // order with leading zeros. Later changes of `start` don't reach the draft.
  const [day, setDay] = useState(start < earliest ? earliest : start > latest ? latest : start);
  // Confirming checks the range once more. If `earliest` lies after `latest`, no day passes and
  // the button stays disabled.
  return (
    <View style={styles.choice}>
      <Calendar day={day} earliest={earliest} latest={latest} onChange={setDay} />
      <ButtonRow>
        <Button kind="quiet" label="Cancel" onPress={onCancel} />
        <Button
          label="Confirm Date"
          disabled={day < earliest || day > latest}
          onPress={() => onConfirm(day)}
        />
      </ButtonRow>
      {onClear && <Button compact kind="link" label="Remove Date" onPress={onClear} />}
    </View>
  );
}

const styles = StyleSheet.create({
  choice: { flexShrink: 1, gap: spacing.snug, paddingBottom: spacing.large },
});

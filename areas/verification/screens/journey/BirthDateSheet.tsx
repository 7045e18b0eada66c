/*
 * Asks for a date of birth in a sheet. The calendar changes only a draft inside the picker, and
 * the caller receives it when it is confirmed and passes parseDob. Cancelling closes the sheet and
 * leaves the caller's answer as it was.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { dayOf } from '@/base/dates';
import { earliestBirthDate, parseDob } from '@/contract/verification/dateOfBirth';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Calendar } from '@/ui/forms/Calendar';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';

/** Selected when there is no answer yet. */
const usualStart = '1990-01-01';

interface BirthDateSheetProps {
  visible: boolean;
  /**
   * Text that parseDob rejects is treated like no answer at all.
   */
  answer: string;
  onConfirm: (answer: string) => void;
  onClose: () => void;
}

export const BirthDateSheet = ({ visible, onClose, ...others }: BirthDateSheetProps) => (
  <Sheet visible={visible} title="Date of Birth" scrolls={false} onClose={onClose}>
    <BirthDatePicker onClose={onClose} {...others} />
  </Sheet>
);

function BirthDatePicker({ answer, onConfirm, onClose }: Omit<BirthDateSheetProps, 'visible'>) {
  // An answer such as 1984-06-02 opens the calendar on that day. Without one, 1990-01-01 is picked
  // and the calendar starts with the years, which saves paging through months.
  const hasAnswer = parseDob(answer) !== null;
  // The answer is read on the first render only, so a later change of the prop doesn't overwrite a
  // date being picked.
  const [picked, setPicked] = useState(hasAnswer ? answer : usualStart);
  const [error, setError] = useState('');

  function confirmDob() {
    // On failure neither callback runs, so the sheet stays open with the draft in place.
    if (!parseDob(picked)) {
      setError('Select a valid date of birth, not a future date.');
      return;
    }
    // The caller gets the answer before it is told to close.
    onConfirm(picked);
    onClose();
  }

  return (
    <View style={styles.picker}>
      <Text variant="note" color="mutedText">
        Choose the date on your identity document.
      </Text>
      <Calendar
        day={picked}
        earliest={earliestBirthDate}
        latest={dayOf()}
        startsWithYears={!hasAnswer}
        yearLabel="Choose birth year"
        onChange={setPicked}
      />
      {Boolean(error) && <Banner kind="error" message={error} />}
      <Text variant="strong" style={styles.written}>
        {picked}
      </Text>
      <ButtonRow>
        <Button kind="quiet" label="Cancel" onPress={onClose} />
        <Button label="Confirm Date" onPress={confirmDob} />
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({
  picker: { flexShrink: 1, gap: spacing.snug, paddingBottom: spacing.large },
  written: { textAlign: 'center' },
});

import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { parseDob } from '@/contract/verification/dateOfBirth';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing } from '@/ui/theme';
import {
  changeDobMonth,
  chooseYear,
  spokenMonth,
  startingDay,
  writtenDay,
} from '../../journey/birthDatePicker';
import { MonthGrid, YearGrid } from './birthDateGrids';

interface BirthDateSheetProps {
  visible: boolean;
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
  const [picked, setPicked] = useState(() => startingDay(answer));
  const [choosesYear, setChoosesYear] = useState(() => !parseDob(answer));
  const [error, setError] = useState('');
  const written = writtenDay(picked);

  function confirmDob() {
    if (!parseDob(written)) {
      setError('Select a valid date of birth, not a future date.');
      return;
    }
    onConfirm(written);
    onClose();
  }

  return (
    <View style={styles.picker}>
      <Text variant="note" color="mutedText">
        Choose the date on your identity document.
      </Text>
      <View style={styles.head}>
        <IconButton
          icon="chevron-back"
          label="Previous month"
          onPress={() => setPicked(changeDobMonth(picked, -1))}
        />
        <Touchable
          accessibilityLabel="Choose birth year"
          aria-expanded={choosesYear}
          onPress={() => setChoosesYear(!choosesYear)}
          style={styles.month}
        >
          <Text variant="strong">{spokenMonth(picked)}</Text>
          <Icon name={choosesYear ? 'chevron-up' : 'chevron-down'} size={16} color="mutedText" />
        </Touchable>
        <IconButton
          icon="chevron-forward"
          label="Next month"
          onPress={() => setPicked(changeDobMonth(picked, 1))}
        />
      </View>
      {choosesYear ? (
        <YearGrid
          chosen={picked.year}
          onChoose={(year) => {
            setPicked(chooseYear(picked, year));
            setChoosesYear(false);
          }}
        />
      ) : (
        <MonthGrid picked={picked} onChoose={(day) => setPicked({ ...picked, day })} />
      )}
      {Boolean(error) && <Banner kind="error" message={error} />}
      <Text variant="strong" style={styles.written}>
        {written}
      </Text>
      <ButtonRow>
        <Button kind="quiet" label="Cancel" onPress={onClose} />
        <Button label="Confirm Date" onPress={confirmDob} />
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({
  picker: { gap: spacing.snug, paddingBottom: spacing.large },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  month: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.snug,
    borderRadius: radii.medium,
  },
  written: { textAlign: 'center' },
});

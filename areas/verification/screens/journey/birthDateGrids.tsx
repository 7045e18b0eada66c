/*
 * Draws the two grids for picking a date of birth: the days of one month and the list of years.
 * Both build on the same cell and have the same height, so switching between them doesn't move the
 * layout. Neither keeps the choice: the picked value comes in through props, and a tap reports
 * only the day or the year to the owner.
 */
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { earliestBirthYear } from '@/contract/verification/dateOfBirth';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { daysInMonth, isInFuture, type PickedDay } from '../../journey/birthDatePicker';

/**
 * Must begin with Sunday, because getDay() returns 0 for it and the grid uses that number as an
 * offset.
 */
const weekdays = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];
const yearColumns = 4;
/** The height of six weeks and the headings, so that the sheet doesn't change its size. */
const gridHeight = 7 * sizes.touch;

interface CellProps {
  label: string;
  /** For screen readers. */
  name: string;
  isChosen: boolean;
  /**
   * MonthGrid sets this for days in the future. YearGrid needs no such check, as its list ends
   * with the current year.
   */
  disabled?: boolean;
  width: `${number}%`;
  onPress: () => void;
}

function Cell({ label, name, isChosen, disabled, width, onPress }: CellProps) {
  const colors = useColors();
  // Being chosen comes before being disabled, so a chosen day in the future still gets the text
  // color that suits its accent background.
  const color = isChosen ? 'onAccent' : disabled ? 'disabledText' : 'text';
  return (
    <Touchable
      accessibilityLabel={name}
      aria-selected={isChosen}
      disabled={disabled}
      onPress={onPress}
      style={[styles.cell, { width }, isChosen && { backgroundColor: colors.accent }]}
    >
      <Text variant="label" color={color} maxFontSizeMultiplier={1.2}>
        {label}
      </Text>
    </Touchable>
  );
}

interface MonthGridProps {
  picked: PickedDay;
  onChoose: (day: number) => void;
}

export function MonthGrid({ picked, onChoose }: MonthGridProps) {
  // A seventh of the row, about 14.29%, so the wrapping layout starts a new line after every seven
  // cells.
  const width = `${100 / weekdays.length}%` as const;
  // The month counts from 0, as Date expects. March 1990 is month 2 and began on a Thursday, so
  // this is 4, and an empty box of four sevenths of the row pushes day 1 under "Thu".
  const firstWeekday = new Date(picked.year, picked.month, 1).getDay();
  const days = Array.from({ length: daysInMonth(picked) }, (_, index) => index + 1);
  return (
    <View style={styles.grid}>
      {weekdays.map((name) => (
        <View key={name} style={[styles.cell, { width }]}>
          <Text variant="caption" color="mutedText" maxFontSizeMultiplier={1.2}>
            {name}
          </Text>
        </View>
      ))}
      <View style={{ width: `${(100 / weekdays.length) * firstWeekday}%` }} />
      {days.map((day) => (
        <Cell
          key={day}
          label={String(day)}
          name={`Day ${day}`}
          isChosen={day === picked.day}
          disabled={isInFuture({ ...picked, day })}
          width={width}
          onPress={() => onChoose(day)}
        />
      ))}
    </View>
  );
}

interface YearGridProps {
  chosen: number;
  onChoose: (year: number) => void;
}

export function YearGrid({ chosen, onChoose }: YearGridProps) {
  const scroller = useRef<ScrollView>(null);
  const newest = new Date().getFullYear();
  // Runs from the current year down to the earliest one. The + 1 keeps the earliest year itself in
  // the list.
  const years = Array.from({ length: newest - earliestBirthYear + 1 }, (_, age) => newest - age);
  // With 2026 as the newest year, 1990 is 36 places down, which is row 9 counted from 0.
  const rowOfChosen = Math.floor((newest - chosen) / yearColumns);
  useEffect(() => {
    // Leaves two rows above the chosen one: row 9 scrolls by 7 rows. For rows 0 and 1 the result
    // would be negative, so it is held at 0. Choosing another year in the same row doesn't scroll.
    const y = Math.max(0, (rowOfChosen - 2) * sizes.touch);
    scroller.current?.scrollTo({ y, animated: false });
  }, [rowOfChosen]);
  return (
    <ScrollView ref={scroller} style={styles.years} contentContainerStyle={styles.row}>
      {years.map((year) => (
        <Cell
          key={year}
          label={String(year)}
          name={`Year ${year}`}
          isChosen={year === chosen}
          width={`${100 / yearColumns}%`}
          onPress={() => onChoose(year)}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', alignContent: 'flex-start', height: gridHeight },
  years: { height: gridHeight, flexGrow: 0, marginHorizontal: -spacing.tiny },
  cell: {
    alignItems: 'center',
    justifyContent: 'center',
    height: sizes.touch,
    borderRadius: radii.medium,
  },
});

/*
 * Draws the two grids of a calendar: the days of one month, and the years of a range. Both are
 * built from the same cell and have the same height, so one can take the place of the other.
 * Neither keeps the choice: they mark the chosen day or its year and report a press to the parent.
 * MonthGrid reports a whole day, YearGrid only a number, which the parent has to turn into a day
 * within the range.
 */
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { type Day, startOfDay } from '@/base/dates';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { radii, sizes, useColors } from '../theme';
import { daysInMonth, type Range, withDate, yearOf } from './calendarMonths';

const weekdays = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];
const yearColumns = 4;
/** The height of six weeks and the headings, so that the sheet doesn't change its size. */
const gridHeight = 7 * sizes.touch;

interface CellProps {
  label: string;
  /** For screen readers. */
  name: string;
  isChosen: boolean;
  disabled?: boolean;
  width: `${number}%`;
  onPress: () => void;
}

function Cell({ label, name, isChosen, disabled, width, onPress }: CellProps) {
  const colors = useColors();
  // The chosen colour wins over the disabled one, as the text then stands on the accent.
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

interface MonthGridProps extends Range {
  /** In the month that shows. */
  chosen: Day;
  onChoose: (day: Day) => void;
}

export function MonthGrid({ chosen, earliest, latest, onChoose }: MonthGridProps) {
  // A seventh of the line, so that seven cells fill it and the next one wraps. The const assertion
  // keeps the type a percentage, which the cell's width asks for.
  const width = `${100 / weekdays.length}%` as const;
  // Sunday is 0, as in the weekdays above. August 2026 begins on a Saturday, so an empty block six
  // cells wide comes first, and its 31 days then need six rows.
  const firstWeekday = startOfDay(withDate(chosen, 1)).getDay();
  const dates = Array.from({ length: daysInMonth(chosen) }, (_, index) => index + 1);
  return (
    <ScrollView style={styles.grid} contentContainerStyle={styles.row}>
      {weekdays.map((name) => (
        <View key={name} style={[styles.cell, { width }]}>
          <Text variant="caption" color="mutedText" maxFontSizeMultiplier={1.2}>
            {name}
          </Text>
        </View>
      ))}
      <View style={{ width: `${(100 / weekdays.length) * firstWeekday}%` }} />
      {dates.map((date) => {
        // Days are compared as text. That works because year, month and date stand in this order
        // and are padded with zeros.
        const day = withDate(chosen, date);
        return (
          <Cell
            key={date}
            label={String(date)}
            name={`Day ${date}`}
            isChosen={day === chosen}
            disabled={day < earliest || day > latest}
            width={width}
            onPress={() => onChoose(day)}
          />
        );
      })}
    </ScrollView>
  );
}

interface YearGridProps extends Range {
  chosen: Day;
  onChoose: (year: number) => void;
}

export function YearGrid({ chosen, earliest, latest, onChoose }: YearGridProps) {
  const scroller = useRef<ScrollView>(null);
  const newest = yearOf(latest);
  // Newest first, with both ends included: 1900 to 2026 gives 127 years, from 2026 down.
  const years = Array.from({ length: newest - yearOf(earliest) + 1 }, (_, age) => newest - age);
  // With 2026 as the newest year, 1999 is 27 places on and so in row 6, counted from 0.
  const rowOfChosen = Math.floor((newest - yearOf(chosen)) / yearColumns);
  useEffect(() => {
    // Leaves two rows in sight above the chosen one: row 6 scrolls by four rows. The first rows
    // stay at the top.
    const y = Math.max(0, (rowOfChosen - 2) * sizes.touch);
    scroller.current?.scrollTo({ y, animated: false });
  }, [rowOfChosen]);
  return (
    <ScrollView ref={scroller} style={styles.grid} contentContainerStyle={styles.row}>
      {years.map((year) => (
        <Cell
          key={year}
          label={String(year)}
          name={`Year ${year}`}
          isChosen={year === yearOf(chosen)}
          width={`${100 / yearColumns}%`}
          onPress={() => onChoose(year)}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  // On a low screen it gets lower, and scrolls: the buttons below stay in reach.
  grid: { flexGrow: 0, flexShrink: 1, height: gridHeight },
  cell: {
    alignItems: 'center',
    justifyContent: 'center',
    height: sizes.touch,
    borderRadius: radii.medium,
  },
});

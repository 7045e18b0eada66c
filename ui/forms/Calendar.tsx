/*
 * Shows one month under a head with arrows, or a grid of years in its place. The day belongs to
 * the caller: arrows, years and days all report a new one through `onChange`, and the month on
 * view follows from the day that comes back. Only the switch between the two grids is kept here.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { type Day, dateFormat } from '@/base/dates';
import { Icon } from '../Icon';
import { IconButton } from '../IconButton';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { radii, sizes, spacing } from '../theme';
import { MonthGrid, YearGrid } from './calendarGrids';
import { type Range, stepMonth, withYear } from './calendarMonths';

interface CalendarProps extends Range {
  /**
   * Both the chosen day and the month on view, so there is no way to look at another month without
   * changing the day.
   */
  day: Day;
  /**
   * Also called by the arrows and the years, not just by a press on a day. A caller that closes on
   * the first call would shut the calendar while somebody is still looking for the month.
   */
  onChange: (day: Day) => void;
  /** For days that are usually long ago. */
  startsWithYears?: boolean;
  /** For screen readers. */
  yearLabel?: string;
}

/** In English, like the weekdays below it. */
const formatMonth = dateFormat({ month: 'long', year: 'numeric' }, 'en');

export function Calendar({
  day,
  onChange,
  startsWithYears = false,
  yearLabel = 'Choose year',
  ...range
}: CalendarProps) {
  // `startsWithYears` counts on mounting only; changing it later has no effect.
  const [showsYears, setShowsYears] = useState(startsWithYears);
  return (
    <>
      <View style={styles.head}>
        <IconButton
          icon="chevron-back"
          label="Previous month"
          onPress={() => onChange(stepMonth(day, -1, range))}
        />
        <Touchable
          accessibilityLabel={`${formatMonth(day)}, ${yearLabel}`}
          aria-expanded={showsYears}
          onPress={() => setShowsYears(!showsYears)}
          style={styles.month}
        >
          <Text variant="strong" accessibilityLiveRegion="polite">
            {formatMonth(day)}
          </Text>
          <Icon name={showsYears ? 'chevron-up' : 'chevron-down'} size={16} color="mutedText" />
        </Touchable>
        <IconButton
          icon="chevron-forward"
          label="Next month"
          onPress={() => onChange(stepMonth(day, 1, range))}
        />
      </View>
      {showsYears ? (
        <YearGrid
          {...range}
          chosen={day}
          onChoose={(year) => {
            onChange(withYear(day, year, range));
            // Leads on to the days, since a year alone rarely completes the choice.
            setShowsYears(false);
          }}
        />
      ) : (
        <MonthGrid {...range} chosen={day} onChoose={onChange} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  month: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.snug,
    borderRadius: radii.medium,
  },
});

/*
 * Edits the two dates and the priority of an order without keeping any state. Values come in
 * through schedule as typed text, are parsed for the date fields, and go out again through onEdit
 * as text.
 */
import { StyleSheet, View } from 'react-native';

import { type Day, parseDay, typedDay } from '@/base/dates';
import { ChipChoices } from '@/ui/forms/Choices';
import { DateField } from '@/ui/forms/DateField';
import { spacing } from '@/ui/theme';
import { priorities } from '../orderFacts';

interface Schedule {
  /** DD/MM/YYYY */
  dueDate: string;
  fittingDate: string;
  priority: string;
}

interface ScheduleFieldsProps {
  labels: { due: string; fitting: string };
  schedule: Schedule;
  /**
   * Gets just the fields that change, so the owner has to merge them into its schedule.
   */
  onEdit: (edits: Partial<Schedule>) => void;
}

/** When an order is due and tried on, and how urgent it is. */
export function ScheduleFields({ labels, schedule, onEdit }: ScheduleFieldsProps) {
  const due = parseDay(schedule.dueDate);
  const fitting = parseDay(schedule.fittingDate);
  // Both changes go out in one edit. With a fitting on 12 March, moving the due date to 10 March
  // clears the fitting, while moving it to 12 March keeps it. The fitting field itself offers no
  // day after the due date.
  const setDue = (day: Day) =>
    onEdit({
      dueDate: typedDay(day),
      // A fitting after the due date would be too late.
      ...(fitting && fitting > day && { fittingDate: '' }),
    });
  return (
    <>
      <View style={styles.dates}>
        <View style={styles.date}>
          <DateField label={labels.due} value={due} onChange={setDue} />
        </View>
        <View style={styles.date}>
          <DateField
            label={labels.fitting}
            value={fitting}
            latest={due ?? undefined}
            onChange={(day) => onEdit({ fittingDate: typedDay(day) })}
            onClear={() => onEdit({ fittingDate: '' })}
          />
        </View>
      </View>
      <ChipChoices
        caption="Priority"
        choices={priorities}
        chosen={schedule.priority}
        onChoose={(priority) => onEdit({ priority })}
      />
    </>
  );
}

const styles = StyleSheet.create({
  dates: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.snug },
  date: { flex: 1, minWidth: 160 },
});

/*
 * Edits an order's description, total and dates in place, within the order's page. The draft lives
 * in the scheduleEditor slice and not in this component: each field writes its change there and is
 * drawn again from there. Saving and cancelling get just the workspace, so they too depend on what
 * the slice holds.
 */
import { StyleSheet } from 'react-native';

import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { MoneyField } from '@/ui/forms/MoneyField';
import { IntoView } from '@/ui/ShowPart';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import type { BrovikOrder } from '../../../records/work/orders';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { closeScheduleEditor, saveOrderSchedule, scheduleEditor } from '../../editOrder';
import { ScheduleFields } from '../ScheduleFields';

/** Shows while this order is being edited. */
export function EditOrder({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const editor = useSlice(scheduleEditor, (now) => now);
  // Holds the busy state of the save and the message for a failed one. Like the hooks above, it
  // must come before the early return, since React needs the same hooks on every render.
  const saving = useTask('The order could not be saved.');
  // The slice holds one editingOrderId, so at most one order is in edit at a time. For other
  // orders this draws nothing.
  if (editor.editingOrderId !== order.id) return null;
  // Takes a partial draft, so a field passes just what it changes: typing a total sends { amount }
  // alone. ScheduleFields uses the same function for both dates.
  const edit = (edits: Partial<typeof editor>) => scheduleEditor.change(workspace, edits);
  return (
    <IntoView>
      <Card style={styles.card}>
        <CardTitle>Edit Order</CardTitle>
        <TextField
          multiline
          label="Order description"
          value={editor.description}
          onChangeText={(description) => edit({ description })}
        />
        <MoneyField
          label="Total"
          value={editor.amount}
          onChangeText={(amount) => edit({ amount })}
        />
        <ScheduleFields
          labels={{ due: 'Due date', fitting: 'Fitting date' }}
          schedule={editor}
          onEdit={edit}
        />
        <ButtonRow>
          <Button kind="quiet" label="Cancel" onPress={() => closeScheduleEditor(workspace)} />
          <Button
            label="Save Order Changes"
            busy={saving.isBusy}
            onPress={() => void saving.run(() => saveOrderSchedule(workspace))}
          />
        </ButtonRow>
      </Card>
    </IntoView>
  );
}

const styles = StyleSheet.create({ card: { gap: spacing.snug } });

/*
 * Draws the material stock of the workshop, with totals and low-stock warnings at the top and
 * forms for adding stock and recording what was used. Everything on screen is derived from the
 * inventory and orders slices on each render, so no part keeps its own copy of the stock. Writes
 * go through the stock functions, which get the workspace plus an id or the typed form, and the
 * new figures come back through the slices. What is typed lives in drafts, which are dropped only
 * after the write has reported success.
 */
import { type RefObject, useContext, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { counted } from '@/base/inWords';
import { formatCount } from '@/base/money';
import { useBack } from '@/navigation/useBack';
import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { EmptyState } from '@/ui/EmptyState';
import { ChipChoices } from '@/ui/forms/Choices';
import { MoneyField } from '@/ui/forms/MoneyField';
import { Facts } from '@/ui/records/Facts';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { ShowPart } from '@/ui/ShowPart';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { numberAndClient } from '../../orders/orderFacts';
import { orders } from '../../orders/orders';
import { formatAmount } from '../../records/money/formatAmount';
import { sumOf } from '../../records/money/sumOf';
import type { BrovikInventoryItem, BrovikMaterialUsage } from '../../records/work/inventory';
import { businessForm } from '../../workspace/business/business';
import { Figures } from '../../workspace/screens/Figures';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import {
  emptyMaterial,
  exactly,
  inventory,
  isLow,
  isStockShared,
  type MaterialForm,
  materialIn,
  numberIn,
  stockIn,
} from '../inventory';
import { stockLoader } from '../sharedStock';
import { addMaterial, addOneMaterial, removeMaterial, takeMaterial } from '../stock';

/**
 * Used for both empty displays, the one with a loader and the plain one, so the wording is the
 * same either way. The const assertion keeps the icon a literal instead of a plain string, which a
 * prop typed by icon names needs.
 */
const noStock = {
  icon: 'cube-outline',
  title: 'No material stock yet',
  note: 'Add fabrics, lining, buttons, thread, zippers, embroidery materials, and other shop stock.',
} as const;

/** Fabrics and other materials in the shop, and what was used for which order. */
export function InventoryScreen() {
  const workspace = useWorkspace();
  // All totals below come from this one list, so they agree with the cards drawn under them.
  const items = useSlice(inventory, stockIn);
  const jobs = useSlice(orders, (now) => now.orders);
  // The Low Stock figure counts the whole list, while the alert card names only its first eight.
  // With eleven low items the figure says 11 and eight lines appear.
  const low = items.filter(isLow);
  // Points at the view around the material cards. The form further down uses it to bring the list
  // into sight after a save, and collapsable={false} on that view keeps Android from flattening it
  // away, which would leave the ref without a native view.
  const stock = useRef<View>(null);
  // Leaving means setting the settings page in the business form back to the menu, not popping a
  // route. The header and useBack get the same function, so both ways out end in the same place.
  const close = () => businessForm.change(workspace, { settingsPage: 'menu' });
  useBack(close);
  // Stock value adds quantity times unit cost: 3 at 500 and 2 at 1000 give 3500. The used
  // quantities can be fractions, whose plain sum may carry float noise (0.1 + 0.2 is
  // 0.30000000000000004), so that sum goes through exactly before it is shown. Categories are told
  // apart by their exact text. Of the two empty displays at most one appears, since they test
  // isStockShared in opposite ways; the loader's status matters only for shared stock.
  return (
    <View style={styles.fill}>
      <RecordHeader
        title="Inventory / Materials"
        state={counted(items.length, 'Item')}
        onBack={close}
      />
      <WorkspacePage>
        <Text variant="note" color="mutedText">
          {`Fabric stock, material usage, reorder alerts and production consumption. ${
            isStockShared ? 'All phones of the business share it.' : 'Kept on this phone.'
          }`}
        </Text>
        <Figures
          perLine={2}
          figures={[
            { label: 'Items', value: items.length },
            { label: 'Low Stock', value: low.length },
            {
              label: 'Stock Value',
              value: formatAmount(sumOf(items, ({ qty, cost }) => qty * cost)),
            },
            {
              label: 'Used Qty',
              value: exactly(items.reduce((sum, { usedQty }) => sum + usedQty, 0)),
            },
            { label: 'Categories', value: new Set(items.map(({ category }) => category)).size },
            { label: 'Orders', value: jobs.length },
          ]}
        />
        {low.length > 0 && (
          <Card style={styles.card}>
            <CardTitle>Stock Alerts</CardTitle>
            {low.slice(0, 8).map(({ id, name, qty, unit, reorderLevel }) => (
              <Text key={id} variant="note" color="warning">
                {`${name} is low: ${qty} ${unit}. Reorder level is ${reorderLevel} ${unit}.`}
              </Text>
            ))}
          </Card>
        )}
        <View ref={stock} collapsable={false} style={styles.items}>
          {items.map((item) => (
            <Material key={item.id} item={item} />
          ))}
        </View>
        {isStockShared && !items.length && (
          <RecordsStatus loader={stockLoader} records={items} empty={noStock} />
        )}
        {!isStockShared && !items.length && <EmptyState {...noStock} />}
        {items.length > 0 && <Usage items={items.slice(0, 12)} />}
        <NewMaterial stock={stock} />
      </WorkspacePage>
    </View>
  );
}

/**
 * Each entry is the form key, the label, the placeholder and the input component, in the order
 * they appear on screen. Unit cost passes undefined as its placeholder to reach the fourth place;
 * entries without a fourth value fall back to TextField. A new numeric key must also be added to
 * the inputMode list in the form, or it gets the text keyboard.
 */
const fields: [keyof MaterialForm, string, placeholder?: string, Field?: typeof MoneyField][] = [
  ['name', 'Material name', 'e.g. Ankara, lining, buttons'],
  ['category', 'Category'],
  ['unit', 'Unit'],
  ['qty', 'Quantity'],
  ['cost', 'Unit cost', undefined, MoneyField],
  ['reorderLevel', 'Reorder alert level'],
];

/** The form below the stock, which shows a new material first. */
function NewMaterial({ stock }: { stock: RefObject<View | null> }) {
  const workspace = useWorkspace();
  const showPart = useContext(ShowPart);
  // The draft is kept under a fixed name, so a second form using 'new-material' would share this
  // one's text.
  const [form, setForm, dropForm] = useDraft('new-material', emptyMaterial);
  const saving = useTask('The material could not be saved.');
  // The same parse that tells whether the form is complete decides both the hint and the button,
  // so the two cannot disagree. A null result means that the text does not make a material yet.
  const isReady = materialIn(form) !== null;
  const save = () =>
    saving.run(async () => {
      // A falsy result ends here with the form untouched, so that the user can correct it or try
      // again without typing it anew.
      if (!(await addMaterial(workspace, form))) return;
      dropForm();
      // React clears the ref when the list unmounts, which can happen while the save is awaited,
      // hence the check.
      if (stock.current) showPart(stock.current, true);
    });
  return (
    <Card style={styles.card}>
      <CardTitle>Add Material / Fabric Stock</CardTitle>
      <View style={styles.fields}>
        {fields.map(([name, label, placeholder, Field = TextField]) => (
          <View key={name} style={[styles.field, name === 'name' && styles.wide]}>
            <Field
              label={label}
              placeholder={placeholder}
              inputMode={['qty', 'cost', 'reorderLevel'].includes(name) ? 'decimal' : 'text'}
              value={form[name]}
              onChangeText={(text) => setForm({ ...form, [name]: text })}
            />
          </View>
        ))}
      </View>
      {!isReady && (
        <Text variant="caption" color="mutedText">
          Enter a name, and a quantity of 0 or more.
        </Text>
      )}
      <Button
        label="Save Material"
        disabled={!isReady}
        busy={saving.isBusy}
        onPress={() => void save()}
      />
    </Card>
  );
}

/**
 * The starting point of the usage draft. The order may stay unchosen: the button asks only for a
 * material and a quantity.
 */
const emptyUsage = { materialId: '', orderId: '', quantity: '' };

/**
 * Takes a quantity out of one material, for an order if one is chosen. The caller passes the first
 * twelve items and the order chips are cut to twelve as well, which keeps the choices short. The
 * material travels as an id, but the order as a whole record.
 */
function Usage({ items }: { items: readonly BrovikInventoryItem[] }) {
  const workspace = useWorkspace();
  const jobs = useSlice(orders, (now) => now.orders);
  const [usage, setUsage, dropUsage] = useDraft('material-usage', emptyUsage);
  const { materialId, orderId, quantity } = usage;
  const recording = useTask('The usage could not be recorded.');
  const record = () =>
    recording.run(async () => {
      // Searches all orders, not only the twelve on offer, so a chosen order is still found after
      // newer ones have pushed it off the chips. The result is undefined when none was chosen or
      // it has left the list, and the usage is then recorded without an order.
      const order = jobs.find(({ id }) => id === orderId);
      if (await takeMaterial(workspace, materialId, quantity, order)) dropUsage();
    });
  // The button tests !(quantity > 0) and not quantity <= 0, because every comparison with NaN is
  // false: the first form keeps the button disabled for NaN, the second would enable it.
  return (
    <Card style={styles.card}>
      <CardTitle>Record Material Usage</CardTitle>
      <ChipChoices
        caption="Material"
        choices={items.map(({ id, name }) => ({ value: id, label: name }))}
        chosen={materialId}
        onChoose={(id) => setUsage({ ...usage, materialId: id })}
      />
      {jobs.length > 0 && (
        <ChipChoices
          caption="Order"
          choices={jobs
            .slice(0, 12)
            .map((each) => ({ value: each.id, label: numberAndClient(each) }))}
          chosen={orderId}
          onChoose={(id) => setUsage({ ...usage, orderId: id })}
        />
      )}
      <TextField
        label="Quantity used"
        inputMode="decimal"
        value={quantity}
        onChangeText={(text) => setUsage({ ...usage, quantity: text })}
      />
      <Button
        kind="quiet"
        label="Record Usage"
        disabled={!materialId || !(numberIn(quantity) > 0)}
        busy={recording.isBusy}
        onPress={() => void record()}
      />
    </Card>
  );
}

/**
 * Number 12 and client Ada give " for 12 · Ada", and a missing part takes its separator with it: "
 * for Ada". With neither, the empty text is returned, so the usage line ends after "used". The
 * leading space belongs here because the caller adds none.
 */
const forWhom = ({ orderNo, clientName }: BrovikMaterialUsage) => {
  const order = [orderNo, clientName].filter(Boolean).join(' · ');
  return order && ` for ${order}`;
};

/**
 * One stock card. The buttons pass only the id, not the item drawn here, so the quantity on the
 * card is never sent back as if it were current. Usage shows the first three entries of the
 * history in their stored order.
 */
function Material({ item }: { item: BrovikInventoryItem }) {
  const workspace = useWorkspace();
  const { id, name, category, unit, qty, usedQty, cost, usageHistory } = item;
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <View style={styles.fill}>
          <Text variant="strong">{name}</Text>
          <Text variant="note" color="mutedText">
            {category} · {unit}
          </Text>
        </View>
        <Badge label={isLow(item) ? 'LOW' : 'STOCK'} tone={isLow(item) ? 'warning' : 'neutral'} />
      </View>
      <Facts
        tight
        facts={[
          { label: 'Available', value: formatCount(qty) },
          { label: 'Used', value: formatCount(usedQty) },
          { label: 'Unit Cost', value: formatAmount(cost) },
        ]}
      />
      {usageHistory.length > 0 && (
        <View>
          <SectionLabel>Recent Usage</SectionLabel>
          {usageHistory.slice(0, 3).map((usage) => (
            <Text key={usage.id} variant="note" color="softText">
              {`${usage.qty} ${usage.unit} used${forWhom(usage)}`}
            </Text>
          ))}
        </View>
      )}
      <ButtonRow>
        <Button
          compact
          kind="quiet"
          label="+1 Restock"
          onPress={() => void addOneMaterial(workspace, id)}
        />
        <Button
          compact
          kind="dangerLink"
          label="Remove"
          onPress={() => void removeMaterial(workspace, id)}
        />
      </ButtonRow>
    </Card>
  );
}

/**
 * Two fields of 40% fit on a line and a third does not, and growing fills the rest. So the name
 * has its own line, the next four fields make two pairs, and the reorder level stretches over the
 * last line alone.
 */
const styles = StyleSheet.create({
  items: { gap: 14 },
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.snug },
  // Two on a line.
  field: { flexGrow: 1, flexBasis: '40%' },
  wide: { flexBasis: '100%' },
});

/*
 * Lists work records as cards, with the partner, the amount and the state of payment. A person
 * sees purchases; a company sees its purchases followed by its sales. "View record" selects a
 * record on the desk, and the card whose id matches that selection unfolds its description in
 * place, so one record is open at a time.
 */
import { formatWithCode, minorUnits } from '@/base/money';
import { Button } from '@/ui/Button';
import { IntoView } from '@/ui/ShowPart';
import { Text } from '@/ui/Text';
import { select } from '../../workspace/desk';
import { None, PanelCard } from '../../workspace/screens/kit';
import { useDesk, useDeskState } from '../../workspace/screens/useDesk';

/** What was bought, and for a company also what it has sold. */
export function WorkRecords() {
  const desk = useDesk();
  const { purchases, sales, selection } = useDeskState((now) => now);
  // These ids serve twice: to leave out sales that are already listed as purchases, and to choose
  // between "From" and "For".
  const bought = new Set(purchases.map(({ id }) => id));
  // With purchases 1 and 2 and sales 2 and 3, a company sees 1, 2 and 3. Record 2 appears once and
  // reads "From". Letting it through twice would also repeat its React key.
  const records = desk.companyId
    ? [...purchases, ...sales.filter(({ id }) => !bought.has(id))]
    : purchases;
  return (
    <>
      {records.map((record) => (
        <PanelCard key={record.id}>
          <Text variant="strong">{record.title || 'Work record'}</Text>
          {record.partner !== '' && (
            <Text variant="label">
              {`${bought.has(record.id) ? 'From' : 'For'} ${record.partner}`}
            </Text>
          )}
          {record.currency !== '' && (
            <Text>{formatWithCode(minorUnits(record.amount_minor, record.currency))}</Text>
          )}
          <Text variant="note" color="mutedText">
            {`${record.status || 'Unknown'} · ${record.payment_status || 'Payment not confirmed'}`}
          </Text>
          <Button
            compact
            kind="outlined"
            label="View record"
            onPress={() => select(desk, { kind: 'record', data: record })}
          />
          {selection?.kind === 'record' && selection.data.id === record.id && (
            <IntoView>
              <Text color="softText">{record.description || 'No additional information.'}</Text>
            </IntoView>
          )}
        </PanelCard>
      ))}
      {records.length === 0 && (
        <None icon="briefcase-outline" section="Work" text="No authorized work records loaded." />
      )}
    </>
  );
}

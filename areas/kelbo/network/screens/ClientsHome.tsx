/*
 * Gives a summary of the desk's work records and partnerships, one segment at a time. The chosen
 * segment is local state; the figures and the short list of records are worked out from the desk
 * state on each render. Opening the full records is left to the desk's Work destination.
 */
import { useState } from 'react';

import { Button } from '@/ui/Button';
import { ChipChoices } from '@/ui/forms/Choices';
import { Text } from '@/ui/Text';
import { openDestination } from '../../workspace/desk';
import { PanelCard } from '../../workspace/screens/kit';
import { useCounter, useDesk, useDeskState } from '../../workspace/screens/useDesk';
import { useWaitingCompanies, Waiting } from './Waiting';

/**
 * The order here is the order of the chips. The const assertion keeps the literal names, from
 * which the Segment type is made, so a new name makes the compiler ask for its summary.
 */
const segments = ['Purchases', 'Sales', 'Services', 'Partnerships'] as const;
type Segment = (typeof segments)[number];

const choices = segments.map((value) => ({ value, label: value }));

/** The first page of Clients & Relations. */
export function ClientsHome() {
  const desk = useDesk();
  const [segment, setSegment] = useState<Segment>('Purchases');
  const { purchases, sales, relationships } = useDeskState((now) => now);
  // A work record can be in both lists, and the Set counts it once. Purchases a and b with sales b
  // and c give 3, not 4.
  const distinct = new Set([...purchases, ...sales].map(({ id }) => id)).size;
  const partners = relationships.filter((one) => one.relationship_type === 'partner').length;
  // All four texts are built on every render, although one is shown. useCounter is a hook, and
  // hooks must run in the same order each time, so calling it just for the chosen segment would
  // break when the segment changes.
  const summary: Record<Segment, string> = {
    Purchases: `${useCounter('Work')(purchases.length)} buyer work records`,
    Sales: `${useCounter('Sales Work')(sales.length)} seller work records`,
    Services: `${useCounter('Work', 'Sales Work')(distinct)} distinct purchase/sale work records; service taxonomy still requires authoritative classification.`,
    Partnerships: `${useCounter('Networks')(partners)} partnership relationship records`,
  };
  // Services and Partnerships have a count but no list, hence the empty arrays. For the other two,
  // the panel shows the first five records at most.
  const records = { Purchases: purchases, Sales: sales, Services: [], Partnerships: [] }[segment];
  return (
    <>
      <PanelCard>
        <Text variant="heading">Clients & Relations</Text>
        <Text variant="note" color="mutedText">
          One business can purchase, sell, provide services and partner concurrently.
        </Text>
      </PanelCard>
      <Waiting companies={useWaitingCompanies()} />
      <ChipChoices choices={choices} chosen={segment} onChoose={setSegment} />
      <PanelCard>
        <Text variant="strong">{`${segment} workspace`}</Text>
        <Text variant="note" color="mutedText">
          Authorized records for the selected capacity; missing permission or database errors are
          reported above.
        </Text>
        <Text>{summary[segment]}</Text>
        {records.slice(0, 5).map(({ id, title, status }) => (
          <Text key={id} variant="label">
            {title || 'Work'}
            <Text variant="note" color="mutedText">{`  ${status || 'Unknown'}`}</Text>
          </Text>
        ))}
        <Button
          compact
          kind="outlined"
          label="Open work records"
          onPress={() => openDestination(desk, 'Work')}
        />
      </PanelCard>
    </>
  );
}

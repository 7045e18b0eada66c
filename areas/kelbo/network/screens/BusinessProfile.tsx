import type { KelboBusiness } from '@/contract/kelbo/businesses';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { select } from '../../workspace/desk';
import { PanelCard } from '../../workspace/screens/kit';
import { useDesk, useMayEnquire } from '../../workspace/screens/useDesk';
import { nameOf } from '../matches';

export function BusinessProfile({ selection }: { selection: { data: KelboBusiness } }) {
  const desk = useDesk();
  const business = selection.data;
  const mayEnquire = useMayEnquire(business);
  // The level is a hyphenated code, so 'business-verified' is shown as 'business verified'. A
  // missing or empty level ends up as 'Not confirmed'.
  const { description, category, verification_level } = business;
  return (
    <PanelCard>
      <Text variant="title">{nameOf(business) || 'Business profile'}</Text>
      <Text color="softText">{description || 'No public business description available.'}</Text>
      <Text variant="note" color="mutedText">{`Category: ${category || 'Not supplied'}`}</Text>
      <Text variant="note" color="mutedText">
        {`Verification: ${verification_level?.replace('-', ' ') || 'Not confirmed'}`}
      </Text>
      {mayEnquire && (
        <Button
          label="Send enquiry"
          onPress={() => select(desk, { kind: 'enquire', data: business })}
        />
      )}
      <Button kind="outlined" label="Back" onPress={() => select(desk, null)} />
    </PanelCard>
  );
}

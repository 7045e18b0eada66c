import { useStore } from 'zustand';

import type { KelboBusiness } from '@/contract/kelbo/businesses';
import { KELBO_PURPOSES } from '@/contract/kelbo/enquiries';
import { Button } from '@/ui/Button';
import { ChipChoices } from '@/ui/forms/Choices';
import { Text } from '@/ui/Text';
import { PanelCard, PanelInput } from '../../workspace/screens/kit';
import { useDesk, useIsDeskBusy } from '../../workspace/screens/useDesk';
import { cancelEnquiry, enquiryFormOf, submitEnquiry } from '../enquiries';
import { nameOf } from '../matches';

/** Writes to a business. */
export function EnquiryForm({ selection }: { selection: { data: KelboBusiness } }) {
  const desk = useDesk();
  const isBusy = useIsDeskBusy();
  const store = enquiryFormOf(desk);
  const { purpose, subject, message } = useStore(store);
  return (
    <PanelCard>
      <Text variant="heading">{`Contact ${nameOf(selection.data)}`}</Text>
      <Text variant="note" color="mutedText">
        Choose why you are contacting this business. Internal department routing is controlled by
        the business.
      </Text>
      <ChipChoices
        choices={KELBO_PURPOSES}
        chosen={purpose}
        onChoose={(chosen) => store.setState({ purpose: chosen })}
      />
      <PanelInput
        placeholder="Enquiry subject"
        value={subject}
        onChange={(text) => store.setState({ subject: text })}
      />
      <PanelInput
        multiline
        placeholder="Explain your request"
        value={message}
        onChange={(text) => store.setState({ message: text })}
      />
      <Button
        label="Submit enquiry"
        busy={isBusy}
        onPress={() => submitEnquiry(desk, selection.data)}
      />
      <Button kind="outlined" label="Cancel" onPress={() => cancelEnquiry(desk)} />
    </PanelCard>
  );
}

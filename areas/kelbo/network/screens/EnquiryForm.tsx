/*
 * Lets somebody write an enquiry to the business that is selected on the desk. The letter is a
 * draft held through useDraft, and each input writes a copy of it with one field changed.
 * Submitting hands the desk, the business, the letter and two callbacks to submitEnquiry: one puts
 * the sent request into the draft, the other drops the draft.
 */
import type { KelboBusiness } from '@/contract/kelbo/businesses';
import { KELBO_PURPOSES } from '@/contract/kelbo/enquiries';
import type { SentRequest } from '@/server/sendOnce';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { ChipChoices } from '@/ui/forms/Choices';
import { Text } from '@/ui/Text';
import { draftName, select } from '../../workspace/desk';
import { PanelCard, PanelInput } from '../../workspace/screens/kit';
import { useDesk, useIsDeskBusy } from '../../workspace/screens/useDesk';
import { emptyEnquiry, submitEnquiry } from '../enquiries';
import { nameOf } from '../matches';

/** Writes to a business. */
export function EnquiryForm({ selection }: { selection: { data: KelboBusiness } }) {
  const desk = useDesk();
  const isBusy = useIsDeskBusy();
  // The business id is part of the draft's name, so letters to two businesses stay apart.
  const [letter, setLetter, dropLetter] = useDraft(
    draftName(desk, `enquiry:${selection.data.id}`),
    emptyEnquiry,
  );
  // This works from the draft as it is when called, not from the letter of the render in which the
  // button was pressed. Spreading that older letter here would undo whatever was typed in the
  // meantime.
  const keepSent = (sent: SentRequest) => setLetter((now) => ({ ...now, sent }));
  return (
    <PanelCard>
      <Text variant="heading">{`Contact ${nameOf(selection.data)}`}</Text>
      <Text variant="note" color="mutedText">
        Choose why you are contacting this business. Internal department routing is controlled by
        the business.
      </Text>
      <ChipChoices
        choices={KELBO_PURPOSES}
        chosen={letter.purpose}
        onChoose={(purpose) => setLetter({ ...letter, purpose })}
      />
      <PanelInput
        placeholder="Enquiry subject"
        value={letter.subject}
        onChange={(subject) => setLetter({ ...letter, subject })}
      />
      <PanelInput
        multiline
        placeholder="Explain your request"
        value={letter.message}
        onChange={(message) => setLetter({ ...letter, message })}
      />
      <Button
        label="Submit enquiry"
        busy={isBusy}
        onPress={() => submitEnquiry(desk, selection.data, letter, keepSent, dropLetter)}
      />
      <Button
        kind="outlined"
        label="Cancel"
        onPress={() => {
          // Cancelling discards the letter as well as closing the form. Without this step only the
          // selection would be cleared.
          dropLetter();
          select(desk, null);
        }}
      />
    </PanelCard>
  );
}

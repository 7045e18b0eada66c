/*
 * Fills in the descriptive half of a catalog entry and decides whether the form may move on to
 * media. The fields hold no state of their own: each reads from the shared entry draft and writes
 * its change back through `changeDraft`, so text survives a move to another step and back.
 * Validation runs on every render, but its message stays hidden until the user first tries to
 * continue. The order picker appears only while the job source is an Orvanta order.
 */
import { useState } from 'react';

import { parseDay } from '@/base/dates';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ChipChoices } from '@/ui/forms/Choices';
import { DateField } from '@/ui/forms/DateField';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { FabricField } from '../../../garments/screens/FabricField';
import { orders } from '../../../orders/orders';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import {
  changeDraft,
  editedWork,
  entryForm,
  leaveCatalogForm,
  linkOrder,
  numberOfOrder,
  openStep,
  validateCatalogEntry,
} from '../../entryForm';
import { consents, sources } from '../../works';
import { StepPage } from './StepPage';

/**
 * Limits the chips drawn, not the orders that can be linked: with 30 orders the first 12 are
 * offered, in the order the store holds them.
 */
const maxOrders = 12;

export function DetailsStep() {
  const workspace = useWorkspace();
  const draft = useSlice(entryForm, (now) => now.draft);
  // Set by the first press of Next that fails, and not reset while this step stays mounted. From
  // then on the banner follows the draft, changing or vanishing as fields are filled in.
  const [isChecked, setChecked] = useState(false);
  // Holds the message to show, or an empty string when the draft may go on. Next relies on this: a
  // non-empty text blocks the step and reveals the banner, an empty one opens media.
  const missing = validateCatalogEntry(draft);

  return (
    <StepPage
      title={editedWork(workspace) ? 'Edit Catalog Entry' : 'New Catalog Entry'}
      step={0}
      onBack={() => leaveCatalogForm(workspace)}
    >
      <TextField
        label="Job Title *"
        placeholder="Royal Blue Embroidered Agbada"
        value={draft.jobTitle}
        onChangeText={(jobTitle) => changeDraft(workspace, { jobTitle })}
      />
      <TextField
        label="Garment Type *"
        placeholder="Agbada, Suit, Gown…"
        value={draft.garmentType}
        onChangeText={(garmentType) => changeDraft(workspace, { garmentType })}
      />
      <FabricField
        usedFor="Catalog entry"
        value={draft.fabric}
        onPick={({ id, name }) => changeDraft(workspace, { fabric: name, globalFabricId: id })}
      />
      <TextField
        multiline
        label="Description"
        placeholder="Describe the completed garment and workmanship…"
        value={draft.description}
        onChangeText={(description) => changeDraft(workspace, { description })}
      />
      <DateField
        label="Completion Date *"
        value={parseDay(draft.completionDate)}
        onChange={(completionDate) => changeDraft(workspace, { completionDate })}
      />
      <ChipChoices
        caption="Job Source *"
        choices={sources}
        chosen={draft.jobSource}
        onChoose={(jobSource) =>
          changeDraft(workspace, {
            jobSource,
            ...(jobSource !== 'orvanta_order' && { relatedOrderId: '' }),
          })
        }
      />
      {draft.jobSource === 'orvanta_order' && <RelatedOrder chosen={draft.relatedOrderId} />}
      <ChipChoices
        caption="Client Consent"
        choices={consents}
        chosen={draft.clientConsent}
        onChoose={(clientConsent) => changeDraft(workspace, { clientConsent })}
      />
      {isChecked && missing !== '' && <Banner kind="error" message={missing} />}
      <Button
        label="Next: Add Media"
        onPress={() => (missing ? setChecked(true) : openStep(workspace, 'media'))}
      />
    </StepPage>
  );
}

/**
 * Mounted only for the job source `orvanta_order`. Choosing another source also empties
 * `relatedOrderId` in the same change, so a link picked earlier does not stay behind on an entry
 * that no longer shows this picker.
 */
function RelatedOrder({ chosen }: { chosen: string }) {
  const workspace = useWorkspace();
  const all = useSlice(orders, (now) => now.orders);
  if (!all.length) {
    return (
      <Text variant="note" color="mutedText">
        No Orvanta orders are available to link.
      </Text>
    );
  }
  return (
    <ChipChoices
      caption="Related Order *"
      choices={all
        .slice(0, maxOrders)
        .map((order) => ({ value: order.id, label: numberOfOrder(order) || order.id }))}
      chosen={chosen}
      onChoose={(id) => {
        // The chip yields just an id, while `linkOrder` takes the whole order, so it is looked up
        // again. An id that has left the list finds nothing and changes nothing.
        const order = all.find((each) => each.id === id);
        if (order) linkOrder(workspace, order);
      }}
    />
  );
}

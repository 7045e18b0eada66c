/*
 * Draws the form on which a client describes a garment job for one tailor, from the destination
 * down to the send button. The sections pass no values to each other: each reads the shared
 * requestForm slice and writes its changes back through editRequest, so their order on the page
 * matters to the reader and not to the data. The destination is kept apart from the form, in
 * findTailor, and gets pinned as soon as the form has content. Measurements are not entered here
 * but taken from the client's own profile.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { counted } from '@/base/inWords';
import { groupNumber } from '@/base/phoneCountries';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CheckBox } from '@/ui/forms/CheckBox';
import { FormSection } from '@/ui/forms/FormSection';
import { Stepper } from '@/ui/forms/Stepper';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { findTailor } from '../../../clients/handshakes/findTailor';
import { ownMeasurements } from '../../../clients/measurements/ownMeasurements';
import { MessageButton } from '../../../clients/screens/MessageButton';
import { garmentOf, wishedGarment } from '../../../garments/library';
import { FabricField } from '../../../garments/screens/FabricField';
import { GarmentPicker } from '../../../garments/screens/GarmentPicker';
import { normalizeTailorIdentity } from '../../../records/people/tailorIdentity';
import { openTab } from '../../../workspace/frame';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { jobRequests } from '../../jobRequests';
import { editRequest, isBegun, requestForm } from '../../requestForm';
import { openSentRequests } from '../../sendRequest';
import { FabricPhoto } from './FabricPhoto';
import { SendRequest } from './SendRequest';
import { StyleMedia } from './StyleMedia';

/** What a client asks of the tailor whom they have chosen. */
export function ServiceRequestScreen() {
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">Request Service</Text>
        <Text variant="note" color="mutedText">
          Fill in the technical details below. The tailor will review and confirm pricing before
          your order opens.
        </Text>
      </View>
      <SentRequests />
      <Destination />
      <Garment />
      <Construction />
      <Fabric />
      <FormSection title="STYLE" note="Add a style reference for the tailor to follow.">
        <StyleMedia list="styleImages" />
        <StyleMedia list="styleVideos" />
      </FormSection>
      <Delivery />
      <Notes />
      <Measurements />
      <SendRequest />
    </WorkspacePage>
  );
}

function SentRequests() {
  const workspace = useWorkspace();
  const count = useSlice(jobRequests, ({ sentRequests }) => sentRequests.length);
  // A client who hasn't sent anything sees no card here, not even an empty one.
  if (!count) return null;
  return (
    <Card padded={false}>
      <ListRow
        inset
        chevron
        title="Requests You Sent"
        note={`${counted(count, 'request')}, with prices and answers`}
        onPress={() => openSentRequests(workspace)}
      />
    </Card>
  );
}

/** The form as it stands, and how to change it. */
function useRequestForm() {
  const workspace = useWorkspace();
  const form = useSlice(requestForm, (now) => now);
  // Each section that uses this hook follows the whole form, so an edit in one of them can draw
  // the others again as well.
  return {
    form,
    // The type is taken from editRequest itself, so a field added there can be edited here without
    // a second declaration. Callers hand over just the fields that change.
    edit: (edits: Parameters<typeof editRequest>[1]) => editRequest(workspace, edits),
  };
}

/**
 * Two tailors are in play: foundTailor is the one being looked at, requestTailor the one that the
 * request is bound to. While the form is empty, the card follows foundTailor. Say A is found and
 * the client ticks Lining: A becomes requestTailor. If B is found later, the card still shows A
 * and offers a link to send to B instead.
 */
function Destination() {
  const workspace = useWorkspace();
  const { requestTailor, foundTailor: found } = useSlice(findTailor, (now) => now);
  const hasContent = useSlice(requestForm, isBegun);
  // The check for requestTailor keeps this from overwriting a tailor who is already bound. Since
  // found is a dependency, a form that was begun before a tailor was found takes the first one
  // that turns up.
  useEffect(() => {
    // From here on, a look at others changes nothing.
    if (hasContent && !requestTailor) findTailor.change(workspace, { requestTailor: found });
  }, [workspace, hasContent, requestTailor, found]);
  // The bound tailor wins over the found one. Between the first edit and the effect above, both
  // lead to the same business, so the card doesn't jump.
  const chosen = requestTailor ?? found;
  if (!chosen) {
    return (
      <Card>
        <Text color="softText">
          No destination selected. Return to Find Tailor or Following and choose a business first.
        </Text>
        <Button
          compact
          kind="link"
          label="Find Tailor"
          onPress={() => openTab(workspace, 'findTailor')}
        />
      </Card>
    );
  }
  const tailor = normalizeTailorIdentity(chosen);
  const { businessName, businessLogoUri, businessUid, shopId } = tailor;
  // Both records go through the same normalizing, so the uids compared below have the same form.
  // If nothing is found, other stays empty and the link is left out.
  const other = found && normalizeTailorIdentity(found);
  // An empty phone number or address is dropped here, so it leaves no blank line. The text of each
  // line is also its key.
  const contact = [groupNumber(tailor.businessPhone), tailor.businessAddress].filter(Boolean);
  return (
    <Card padded={false}>
      <SectionLabel style={styles.caption}>SENDING REQUEST TO</SectionLabel>
      <ListRow
        inset
        title={businessName}
        note={shopId && `Shop ID: ${shopId}`}
        leading={<Avatar name={businessName} uri={businessLogoUri} />}
        trailing={<Icon name="checkmark-circle" color="success" />}
      >
        {contact.map((line) => (
          <Text key={line} variant="note" color="mutedText">
            {line}
          </Text>
        ))}
      </ListRow>
      <View style={styles.message}>
        <MessageButton partner={{ uid: businessUid, name: businessName }} />
      </View>
      {other && other.businessUid !== businessUid && (
        <Button
          compact
          kind="link"
          label={`Send to ${other.businessName} instead`}
          onPress={() => findTailor.change(workspace, { requestTailor: found })}
        />
      )}
    </Card>
  );
}

/**
 * The garment is either one from the library or a free name. garmentSearch holds what is being
 * typed, garmentType the name that the request carries, and garmentAccepted whether the client has
 * confirmed the choice.
 */
function Garment() {
  const { form, edit } = useRequestForm();
  const { garmentType, garmentSearch } = form;
  // Empty when the form's garment isn't one of the library. A garmentType without a match here is
  // a free name, and that is when the card with the check mark appears.
  const chosen = garmentOf(form);
  // Any pick or typing takes back the acceptance, so that it can't pass from one garment to the
  // next. Typing with nothing chosen spreads an empty value, which adds no fields: the search text
  // changes and garmentType stays. Typing while a library garment is chosen also spreads
  // wishedGarment, so the old choice gives way to the typed name. onUse then turns the typed name
  // into garmentType and empties the search.
  return (
    <FormSection
      title="Choose a Garment"
      note="Select a professional garment template for this request."
    >
      {garmentType !== '' && !chosen && (
        <Card padded={false}>
          <ListRow
            inset
            title={garmentType}
            note="Garment accepted"
            trailing={<Icon name="checkmark-circle" color="success" />}
          />
        </Card>
      )}
      <GarmentPicker
        name={garmentSearch}
        garment={chosen}
        onPick={(name, garment) =>
          edit({
            garmentSearch: garment ? '' : name,
            garmentAccepted: false,
            // Typing alone changes only what is searched for.
            ...((garment || chosen) && wishedGarment(name, garment)),
          })
        }
        isAccepted={form.garmentAccepted}
        onAccept={() => edit({ garmentAccepted: true })}
        onUse={(name) => edit({ garmentType: name, garmentSearch: '' })}
      />
    </FormSection>
  );
}

function Construction() {
  const { form, edit } = useRequestForm();
  return (
    <FormSection
      title="Construction Options"
      note="Set the construction details for the selected garment."
    >
      <Stepper label="Pieces" min={1} value={form.pieces} onChange={(pieces) => edit({ pieces })} />
      <View style={styles.boxes}>
        <View style={styles.box}>
          <CheckBox
            label="Embroidery"
            isChecked={form.embroidery}
            onChange={(embroidery) => edit({ embroidery })}
          />
        </View>
        <View style={styles.box}>
          <CheckBox
            label="Lining"
            isChecked={form.lining}
            onChange={(lining) => edit({ lining })}
          />
        </View>
      </View>
    </FormSection>
  );
}

function Fabric() {
  const { form, edit } = useRequestForm();
  // Name and id of a fabric are written in one edit. Written apart, fabricType could name one
  // fabric while globalFabricId still points to the one picked before.
  return (
    <FormSection
      title="FABRIC"
      note="Choose the fabric source, type, quantity and fabric reference."
    >
      <Segments
        segments={[
          { value: 'client', label: 'Client Source' },
          { value: 'tailor', label: 'Tailor Source' },
        ]}
        selected={form.fabricSource}
        onSelect={(fabricSource) => edit({ fabricSource })}
      />
      <FabricField
        value={form.fabricType}
        onPick={({ id, name }) => edit({ fabricType: name, globalFabricId: id })}
      />
      <TextField
        label="Quantity"
        placeholder="Quantity — e.g. 5 yards"
        value={form.fabricQty}
        onChangeText={(fabricQty) => edit({ fabricQty })}
      />
      <FabricPhoto />
    </FormSection>
  );
}

function Delivery() {
  const { form, edit } = useRequestForm();
  // The business's details screen tests a request's deliveryMethod for 'delivery' and shows
  // anything else as Pickup, so another choice added here needs a change there too.
  return (
    <FormSection title="DELIVERY" note="Choose how the completed garment will be received.">
      <Segments
        segments={[
          { value: 'pickup', label: 'Pickup' },
          { value: 'delivery', label: 'Delivery' },
        ]}
        selected={form.deliveryMethod}
        onSelect={(deliveryMethod) => edit({ deliveryMethod })}
      />
    </FormSection>
  );
}

function Notes() {
  const { form, edit } = useRequestForm();
  // The two texts are kept in separate fields, and the business sees them as separate parts. The
  // first field hides its label because the section title already shows the same words.
  return (
    <FormSection
      title="TRYON Note"
      note="Fit, styling or visualisation notes — kept permanently with this order."
    >
      <TextField
        multiline
        hidesLabel
        label="TRYON Note"
        placeholder="e.g. Wants slimmer cut at waist, lighter fabric than sample..."
        value={form.tryonNote}
        onChangeText={(tryonNote) => edit({ tryonNote })}
      />
      <TextField
        multiline
        label="Additional Notes"
        placeholder="Anything else the tailor should know..."
        value={form.clientNote}
        onChangeText={(clientNote) => edit({ clientNote })}
      />
    </FormSection>
  );
}

function Measurements() {
  const workspace = useWorkspace();
  // Blank values don't count: '34', '  ' and '' give a count of 1. The button that leads to the
  // measurements tab therefore appears when no value is filled in, even if empty entries exist.
  const count = useSlice(
    ownMeasurements,
    (now) => now.individualMeasurements.filter(({ value }) => value.trim()).length,
  );
  return (
    <FormSection title="Measurements" note="Using your saved measurements profile.">
      {count === 0 && (
        <Button
          compact
          kind="quiet"
          label="Enter your measurements"
          onPress={() => openTab(workspace, 'measurements')}
        />
      )}
    </FormSection>
  );
}

/**
 * The destination card has no padding of its own, as its row is inset, so caption and message
 * bring theirs. The boxes share a line where their minimum width allows it and wrap below each
 * other where it doesn't.
 */
const styles = StyleSheet.create({
  caption: { paddingHorizontal: 14, paddingTop: 14 },
  message: { paddingHorizontal: 14, paddingBottom: 14 },
  boxes: { flexDirection: 'row', flexWrap: 'wrap' },
  box: { flexGrow: 1, minWidth: spacing.huge * 3 },
});

/*
 * Two steps of registering a client: a page for the profile, and a page for body measurements.
 * Which one shows depends on the clientForm slice, so the functions that save or close change that
 * state and the page follows. Typed values are kept in slices, per client, and not in the
 * components; the pages read them from there and send each change back. Both pages save through a
 * task and show its problem in a banner above the button.
 */
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { pickPortrait } from '@/platform/media/imageLibrary';
import { reducePicture } from '@/platform/media/reducePicture';
import { files } from '@/platform/storage/files';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ChipChoices } from '@/ui/forms/Choices';
import { PhoneField } from '@/ui/forms/PhoneField';
import { PageFooter } from '@/ui/PageFooter';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SwitchRow } from '@/ui/SwitchRow';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { keepClientPhoto } from '../../../records/people/clientPhotos';
import type { BrovikClient } from '../../../records/people/clients';
import { askToDiscard } from '../../../workspace/alerts';
import { TabErrorBoundary } from '../../../workspace/screens/TabErrorBoundary';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { clientBook } from '../../book/clientBook';
import {
  changeClientDraft,
  clientForm,
  closeClientForm,
  closeMeasurementPane,
  draftOf,
  dropClientDraft,
  saveClientProfile,
} from '../../book/clientForm';
import { isMeasured } from '../../book/people';
import { phoneCountries, selectedPhoneCountry } from '../../book/phoneCountry';
import { dropSheet, saveMeasurementsToClient, worksheet } from '../../measurements/worksheet';
import { ClientMeasurements } from '../measurements/ClientMeasurements';

/** Small enough to be kept with the client. */
const photoSide = 320;

/** First who the client is, then their measurements. */
export function ClientForm() {
  // Only the id is kept in the form's state; the client itself is taken from the book, so the
  // measurement page gets the current entry. With no id, or an id the book doesn't hold, the
  // profile page shows instead.
  const measuredId = useSlice(clientForm, (now) => now.measuredClientId);
  const measured = useSlice(clientBook, ({ clients }) =>
    clients.find(({ id }) => id === measuredId),
  );
  return (
    <TabErrorBoundary tabName={measured ? 'Measurement' : 'Registration'}>
      {measured ? <Measurement client={measured} /> : <Registration />}
    </TabErrorBoundary>
  );
}

/**
 * The back button, the back gesture and a finished save all end in the same close. Leaving by back
 * asks no question, whereas the skip link asks before it throws typed values away.
 */
function Measurement({ client }: { client: BrovikClient }) {
  const workspace = useWorkspace();
  const saving = useTask('The measurements could not be saved.');
  // Drafts are stored by client id, so what was typed for another client doesn't count here. The
  // value decides two things: whether saving is possible for a client not measured yet, and
  // whether skipping needs a question first.
  const typed = useSlice(worksheet, (now) => now.drafts[client.id]);
  const close = () => closeMeasurementPane(workspace);
  useBack(close);

  const save = async () => {
    // The page closes only if run reports success. After a failure it stays open, with the draft
    // untouched by this page and the problem in the banner, so the person can press again.
    if (await saving.run(() => saveMeasurementsToClient(workspace, client.id))) close();
  };

  return (
    <View style={styles.fill}>
      <ScreenHeader
        title="Body Measurements"
        note={`${client.fullName} · private copy`}
        onBack={close}
      />
      <WorkspacePage>
        <ClientMeasurements client={client} />
      </WorkspacePage>
      <PageFooter>
        {saving.problem !== '' && <Banner kind="error" message={saving.problem} />}
        <Button
          label="Save Measurements"
          icon="checkmark"
          busy={saving.isBusy}
          // Who presses twice to save the profile hasn't measured yet.
          disabled={!typed && !isMeasured(client)}
          onPress={() => void save()}
        />
        <Button
          compact
          kind="link"
          label="Skip for now"
          disabled={saving.isBusy}
          onPress={() => {
            // Drops the sheet before closing, which plain back does not do here. It is a function
            // because it runs either at once, when nothing was typed, or later, when the person
            // agrees to the loss.
            const skip = () => {
              dropSheet(workspace, client.id);
              close();
            };
            const loss = `The measurements of ${client.fullName} that you typed aren’t saved yet.`;
            if (typed) askToDiscard(workspace, loss, skip);
            else skip();
          }}
        />
      </PageFooter>
    </View>
  );
}

/**
 * Works on a draft instead of the book entry: each field sends its one changed value to
 * changeClientDraft, and the new draft comes back through the slice. The book is read here only to
 * work out the draft and is left to saveClientProfile to change.
 */
function Registration() {
  const workspace = useWorkspace();
  const form = useSlice(clientForm, (now) => now);
  // draftOf needs the book as well as the form's state. The hook inside the arguments is fine
  // because it runs on each render, under no condition; moving it into a branch would break the
  // order of hooks.
  const draft = draftOf(
    form,
    useSlice(clientBook, ({ clients }) => clients),
  );
  // A null id means the client isn't in the book yet. The photo still needs an owner when it is
  // kept, so 'new' is handed over in place of the id.
  const isNew = form.editingClientId === null;
  const saving = useTask('The client could not be saved.');
  const close = () => closeClientForm(workspace);
  // Takes only the fields that changed. Photo, name, phone, country, type, gender and the VIP
  // switch all go through it, so a field added here must exist in the draft.
  const change = (changes: Partial<typeof draft>) => changeClientDraft(workspace, changes);
  useBack(close);
  return (
    <View style={styles.fill}>
      <ScreenHeader
        title={isNew ? 'New Client Profile' : 'Edit Client Profile'}
        note={isNew ? 'Add a client or colleague to your CRM' : undefined}
        onBack={close}
      />
      <WorkspacePage>
        <Photo
          clientId={form.editingClientId ?? 'new'}
          uri={files.sourceOf(draft.photo)}
          name={draft.name}
          onPick={(photo) => change({ photo })}
        />
        <TextField
          label="Full Name"
          placeholder="e.g. Folake Adeyemi"
          autoCapitalize="words"
          value={draft.name}
          onChangeText={(name) => {
            // Takes away the problem of an earlier attempt as soon as the name is edited. The
            // other fields leave the banner as it is.
            saving.clear();
            change({ name });
          }}
        />
        <PhoneField
          label="Phone Number"
          placeholder="8123456789"
          value={draft.phone}
          onChangeText={(phone) => change({ phone })}
          countries={phoneCountries}
          country={selectedPhoneCountry(draft.phoneCountry)}
          onCountry={({ key }) => change({ phoneCountry: key })}
        />
        <ChipChoices
          caption="Type"
          choices={(['Client', 'Colleague'] as const).map((type) => ({ value: type, label: type }))}
          chosen={draft.type}
          onChoose={(type) => change({ type })}
        />
        <ChipChoices
          caption="Gender"
          choices={['Male', 'Female'].map((gender) => ({ value: gender, label: gender }))}
          chosen={draft.gender}
          onChoose={(gender) => change({ gender })}
        />
        <Card padded={false}>
          <SwitchRow
            inset
            title="Mark as VIP Client"
            value={draft.isVip}
            onChange={(isVip) => change({ isVip })}
          />
        </Card>
      </WorkspacePage>
      <PageFooter>
        {saving.problem !== '' && <Banner kind="error" message={saving.problem} />}
        <Button
          label="Save Client Profile"
          trailingIcon="arrow-forward"
          busy={saving.isBusy}
          onPress={() => saving.run(() => saveClientProfile(workspace))}
        />
        {form.drafts[form.editingClientId ?? ''] && (
          <Button
            compact
            kind="link"
            label="Discard changes"
            disabled={saving.isBusy}
            onPress={() =>
              askToDiscard(workspace, 'What you typed here isn’t saved yet.', () =>
                dropClientDraft(workspace),
              )
            }
          />
        )}
      </PageFooter>
    </View>
  );
}

interface PhotoProps {
  clientId: string;
  uri: string;
  name: string;
  onPick: (photo: string) => void;
}

/**
 * Camera and library share one path: pick, reduce to photoSide, keep the file, then report its
 * address. Each step waits for the one before, and a failure in any of them ends in the catch, so
 * onPick isn't called with a half-finished photo.
 */
function Photo({ clientId, uri, name, onPick }: PhotoProps) {
  async function pick(source: 'camera' | 'library') {
    try {
      const picked = await pickPortrait(source, true);
      // Nothing was picked, for example because the person cancelled. That is no error, so it ends
      // without a warning and the draft keeps its photo.
      if (!picked) return;
      const { address } = await reducePicture(picked.uri, photoSide);
      // The draft gets the address that keepClientPhoto returns, not the one of the reduced
      // picture, and gets it only once keeping has succeeded.
      onPick(await keepClientPhoto(clientId, address));
    } catch (error) {
      // The photo stays as it was, for example because the person doesn't allow the camera.
      console.warn('[ClientImagePicker]', error);
    }
  }
  return (
    <View style={styles.photo}>
      <Avatar name={name} uri={uri} size={72} />
      <View style={styles.photoButtons}>
        <Button
          compact
          kind="quiet"
          icon="camera-outline"
          label="Snap Photo"
          onPress={() => void pick('camera')}
        />
        <Button
          compact
          kind="quiet"
          icon="image-outline"
          label="Select Image"
          onPress={() => void pick('library')}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  photo: { flexDirection: 'row', alignItems: 'center', gap: spacing.medium },
  photoButtons: { flex: 1, gap: spacing.small },
});

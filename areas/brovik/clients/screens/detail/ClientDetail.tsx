/*
 * Shows the page of one client: profile, key figures, notes, measurements and a timeline of orders
 * and other records. ClientDetail gathers the records once and derives both the figures and the
 * timeline from them, while each section below it reads the client and runs its own task. Edits
 * leave by different ways: notes are saved in place, whereas the profile and the measurements open
 * editors elsewhere. Unsaved notes and measurements come from draft state, which takes precedence
 * over the stored client until it is gone.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatAmount } from '@/base/money';
import { groupNumber } from '@/base/phoneCountries';
import { files } from '@/platform/storage/files';
import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Badge } from '@/ui/Badge';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Confirmation } from '@/ui/forms/Confirmation';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing, useColors } from '@/ui/theme';
import { sumOf } from '../../../records/money/sumOf';
import type { BrovikClient } from '../../../records/people/clients';
import { frame } from '../../../workspace/frame';
import { loads } from '../../../workspace/jobs';
import { Figures } from '../../../workspace/screens/Figures';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WaitingNotice } from '../../../workspace/screens/WaitingNotice';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { clientKind, removeClient, saveClient } from '../../book/clientBook';
import { editClient, openClientMeasurementEditor } from '../../book/clientForm';
import { linkedBusinesses } from '../../book/colleagues';
import { filledIn } from '../../book/people';
import { sendB2BHandshake } from '../../handshakes/colleagueHandshake';
import { lengthIn } from '../../measurements/lengthIn';
import { worksheet } from '../../measurements/worksheet';
import { MessageButton } from '../MessageButton';
import { useClientRecords } from '../useClientRecords';

/**
 * The cut comes after sorting by time, so the timeline holds the eight newest records, not the
 * first eight in the list.
 */
const maxTimeline = 8;

export function ClientDetail({ client }: { client: BrovikClient }) {
  const workspace = useWorkspace();
  // A match on either the id or the full name is enough, so a record that carries just the
  // client's name still counts here. The figures and the timeline both rest on this list.
  const records = useClientRecords().filter(
    ({ clientId, clientName }) => clientId === client.id || clientName === client.fullName,
  );
  const { measurements } = client;
  // With 7 of 12 entries filled in, this is 58.33, shown as 58%. The divisor is at least 1, so
  // that a client without entries gets 0% instead of NaN from 0 / 0.
  const measured = Math.round((filledIn(measurements) / Math.max(measurements.length, 1)) * 100);
  const jobs = records.filter(({ type }) => type === 'Order');
  const { orders, invoices } = useSlice(loads, (now) => now);
  // Until orders have loaded, a count of zero could be mistaken for a fact, so the figure shows a
  // dash. One order already at hand is enough to show a number, even before the load is done.
  const areJobsKnown = orders?.hasLoaded || jobs.length > 0;
  // Having more records than jobs means that at least one of them is not an order, which counts as
  // known here just as a finished invoice load does.
  const isBalanceKnown = invoices?.hasLoaded || records.length > jobs.length;
  // The sum runs over all matched records, orders included, and a record without a balance adds 0.
  // Balances of 120, none and 30 give 150 before formatting.
  const balance = formatAmount(sumOf(records, (record) => record.balance ?? 0));
  // Both fields change in one step: the detail closes and the dashboard becomes the active tab,
  // whichever tab was active before.
  const close = () => frame.change(workspace, { clientDetail: null, activeTab: 'dashboard' });
  return (
    <View style={styles.fill}>
      <ScreenHeader title={client.fullName} note="Client fashion profile" onBack={close} />
      <WorkspacePage>
        <WaitingNotice kind={clientKind} id={client.id} />
        <Profile client={client} />
        <Figures
          figures={[
            { label: 'Jobs', value: areJobsKnown ? jobs.length : '—' },
            { label: 'Measured', value: `${measured}%` },
            { label: 'Balance', value: isBalanceKnown ? balance : '—' },
          ]}
        />
        {client.kind === 'colleague' && <BusinessConnection client={client} />}
        <Notes client={client} />
        <Measurements client={client} />
        <Part title="Client Timeline">
          {!records.length && <Quiet>No timeline activity yet.</Quiet>}
          {[...records]
            .sort((one, other) => other.at - one.at)
            .slice(0, maxTimeline)
            .map(({ id, type, title, subtitle, open }) => (
              <ListRow
                key={`${type} ${id}`}
                inset
                chevron
                title={title}
                note={subtitle}
                leading={
                  <IconTile
                    tint="blue"
                    icon={type === 'Order' ? 'receipt-outline' : 'document-text-outline'}
                  />
                }
                trailing={
                  <Text variant="caption" color="mutedText">
                    {type}
                  </Text>
                }
                onPress={open}
              />
            ))}
        </Part>
        <Part title="Client Documents">
          <Quiet>
            Future document attachments: fabric records, fitting photos, agreement notes, and
            delivery proof.
          </Quiet>
        </Part>
      </WorkspacePage>
    </View>
  );
}

/**
 * Deleting takes two steps. The first tap merely swaps the buttons for a question, and the message
 * button is hidden with them until the question is cancelled.
 */
function Profile({ client }: { client: BrovikClient }) {
  const workspace = useWorkspace();
  // Cancelling is the one thing that sets this back, so the question stays open if the deletion
  // fails, and the user can try again.
  const [isDeleting, setDeleting] = useState(false);
  const deleting = useTask('The client could not be deleted.', { alertTitle: 'Not deleted' });

  // The page closes with the client gone from the book.
  const remove = () => deleting.run(() => removeClient(workspace, client.id));

  // Phone and email are filtered before they are drawn, so an empty one leaves no blank line. What
  // is left also serves as the React key.
  return (
    <>
      <View style={styles.profile}>
        <Avatar
          name={client.fullName}
          uri={files.sourceOf(client.image)}
          seed={client.clientUid || client.id}
          size={72}
        />
        <View style={styles.fill}>
          <Text variant="strong">{client.fullName}</Text>
          {[groupNumber(client.phone), client.email].filter(Boolean).map((line) => (
            <Text key={line} variant="note" color="mutedText">
              {line}
            </Text>
          ))}
          <View style={styles.badges}>
            <Badge
              label={client.type.toUpperCase()}
              tone={client.kind === 'colleague' ? 'warning' : 'neutral'}
            />
            {client.gender !== '' && <Badge label={client.gender} />}
            {client.isVip && <Badge tone="warning" label="VIP" />}
          </View>
        </View>
      </View>
      {isDeleting ? (
        <Confirmation
          sentence={`Delete ${client.fullName} from your client book?`}
          subject="Measurements and notes go too. Orders stay."
          action="Delete"
          isDangerous
          isBusy={deleting.isBusy}
          onConfirm={() => void remove()}
          onCancel={() => setDeleting(false)}
        />
      ) : (
        <ButtonRow>
          <Button
            compact
            kind="quiet"
            icon="create-outline"
            label="Edit"
            onPress={() => editClient(workspace, client)}
          />
          <Button
            compact
            kind="danger"
            icon="trash-outline"
            label="Delete"
            onPress={() => setDeleting(true)}
          />
        </ButtonRow>
      )}
      {!isDeleting && (
        <MessageButton
          partner={{ uid: client.clientUid, name: client.fullName, phone: client.phone }}
        />
      )}
    </>
  );
}

/**
 * A handshake between businesses needs the colleague's account, so without a clientUid the section
 * explains how to get linked instead of offering the button.
 */
function BusinessConnection({ client }: { client: BrovikClient }) {
  const workspace = useWorkspace();
  // The status text lives in the shared linkedBusinesses state, not in this section, and is shown
  // under the button as long as it isn't empty.
  const status = useSlice(linkedBusinesses, (now) => now.b2bStatusText);
  const asking = useTask('Unable to send B2B handshake.');
  if (!client.clientUid) {
    return (
      <Quiet>
        To exchange work with this colleague, you need their Orvanta account here: they send you a
        handshake under Find Tailor, and you accept it in C/C.
      </Quiet>
    );
  }
  return (
    <Part title="T/B Business Connection">
      <Quiet>
        C/C does not create business authority. Orvanta verifies this colleague against the existing
        registered Brovik Manager T/B profile before a B2B handshake can be sent.
      </Quiet>
      <Button
        compact
        label="Send B2B Handshake"
        busy={asking.isBusy}
        onPress={() => asking.run(() => sendB2BHandshake(workspace, client))}
      />
      {status !== '' && <Text variant="note">{status}</Text>}
    </Part>
  );
}

function Notes({ client }: { client: BrovikClient }) {
  const workspace = useWorkspace();
  // Null means that nobody is editing, while an empty string is a draft whose text was wiped. The
  // client id in the key keeps the drafts of different clients apart.
  const [draft, setDraft, dropDraft] = useDraft<string | null>(`client-notes:${client.id}`, null);
  const saving = useTask('The notes could not be saved.');

  const save = () =>
    saving.run(async () => {
      // The draft is dropped after the save has succeeded. If saveClient throws, that line isn't
      // reached, so the field keeps the typed text and the problem appears below it.
      await saveClient(workspace, client.id, { notes: draft });
      dropDraft();
    });

  // The comparison has to be with null: a plain falsy test would close the field as soon as its
  // text is empty, and Edit would never open it for a client without notes. Edit copies the stored
  // notes into the draft, which is what opens the field.
  if (draft === null) {
    return (
      <Part title="Client Notes" action="Edit" onAction={() => setDraft(client.notes)}>
        {client.notes ? (
          <Text color="softText">{client.notes}</Text>
        ) : (
          <Quiet>No notes yet. Tap Edit to add notes about this client.</Quiet>
        )}
      </Part>
    );
  }
  return (
    <Part title="Client Notes">
      <TextField
        hidesLabel
        multiline
        label="Client Notes"
        placeholder="Enter notes, preferences, fitting observations..."
        value={draft}
        onChangeText={setDraft}
      />
      {saving.problem !== '' && <Banner kind="error" message={saving.problem} />}
      <ButtonRow>
        <Button compact kind="quiet" label="Cancel" disabled={saving.isBusy} onPress={dropDraft} />
        <Button compact label="Save" busy={saving.isBusy} onPress={() => void save()} />
      </ButtonRow>
    </Part>
  );
}

function Measurements({ client }: { client: BrovikClient }) {
  const workspace = useWorkspace();
  const colors = useColors();
  // The worksheet keeps drafts by client id. If there is one for this client, its entries replace
  // the stored ones in the summary, and a line says that they aren't saved yet.
  const unsaved = useSlice(worksheet, (now) => now.drafts[client.id]);
  // An existing draft wins even when its list is empty, since ?? falls back on null or undefined
  // alone.
  const measurements = unsaved?.entries ?? client.measurements;
  return (
    <Part
      title="Measurement Summary"
      action="Edit"
      onAction={() => openClientMeasurementEditor(workspace, client)}
    >
      {!measurements.length && <Quiet>No measurements yet. Tap Edit to add measurements.</Quiet>}
      {unsaved && <Quiet>Not saved to the profile yet. Tap Edit to check and save them.</Quiet>}
      <View style={styles.measurements}>
        {measurements.map(({ label, value = '', id }, index) => {
          // A value of spaces alone counts as empty: it gets a grey dot and a dash. Otherwise the
          // trimmed text is shown, so " 42 " appears as "42".
          const isFilled = value.trim() !== '';
          // An empty value is not an error, so lengthIn is asked about filled ones only. Where it
          // gives null, the text stays visible as typed, in the danger colour and with a spoken
          // hint.
          const isWrong = isFilled && lengthIn(value) === null;
          // Entries may lack an id, and labels can be blank or repeated, so the fallback key adds
          // the position. A second "Waist" at index 4 gets the key "Waist 4".
          return (
            <View key={id ?? `${label} ${index}`} accessible style={styles.measurement}>
              <View
                style={[
                  styles.dot,
                  { backgroundColor: isFilled ? colors.accent : colors.disabledText },
                ]}
              />
              <Text variant="note" color={isFilled ? 'softText' : 'mutedText'} style={styles.fill}>
                {label || 'Measurement'}
              </Text>
              <Text
                variant="strong"
                color={isWrong ? 'dangerText' : isFilled ? 'text' : 'mutedText'}
                accessibilityHint={isWrong ? 'This is not a number' : undefined}
              >
                {isFilled ? value.trim() : '—'}
              </Text>
            </View>
          );
        })}
      </View>
    </Part>
  );
}

/**
 * The link in the heading needs both action and onAction; with just one of them, none is drawn.
 */
interface PartProps {
  title: string;
  action?: string;
  onAction?: () => void;
  children: ReactNode;
}

/**
 * The spoken label joins action and title, giving "Edit Client Notes" and "Edit Measurement
 * Summary", so a screen reader can tell apart two links that both read "Edit".
 */
const Part = ({ title, action, onAction, children }: PartProps) => (
  <Card style={styles.part}>
    <View style={styles.head}>
      <CardTitle style={styles.fill}>{title}</CardTitle>
      {action && onAction && (
        <Button
          compact
          kind="link"
          label={action}
          accessibilityLabel={`${action} ${title}`}
          onPress={onAction}
          style={styles.action}
        />
      )}
    </View>
    {children}
  </Card>
);

const Quiet = ({ children }: { children: ReactNode }) => (
  <Text variant="note" color="mutedText">
    {children}
  </Text>
);

/**
 * Each measurement starts from a width of 130 and grows to fill its line, so the number of columns
 * follows from the width of the card. A lone entry on the last line takes the full width.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  profile: { flexDirection: 'row', alignItems: 'center', gap: spacing.medium },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 6 },
  part: { gap: spacing.small },
  head: { flexDirection: 'row', alignItems: 'center', minHeight: 32 },
  // Its label ends where the card's content does.
  action: { marginVertical: -spacing.small, marginRight: -spacing.medium },
  measurements: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.large },
  measurement: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    flexGrow: 1,
    flexBasis: 130,
    minHeight: 34,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
});

/*
 * Shows one incoming request in full, with the next step for the business below it. The request is
 * found through the id in the frame's requestDetail, and going back sets that to null. Its stage
 * picks the badge in the header and what stands at the end: the agreement panel while the terms
 * are open, a button to go on once they are confirmed. A market purchase shows the listing as it
 * was stored with the request; other jobs show brief, fabric, styles, notes and measurements.
 */
import { Image } from 'expo-image';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { type Fields, fieldsOf, textOf } from '@/base/fields';
import { groupNumber } from '@/base/phoneCountries';
import { openDialer } from '@/platform/links/phoneApps';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Facts } from '@/ui/records/Facts';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { Screen } from '@/ui/Screen';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing } from '@/ui/theme';
import { MessageButton } from '../../../clients/screens/MessageButton';
import { useGarmentPicture } from '../../../garments/screens/useGarmentPicture';
import { formatAmount } from '../../../records/money/formatAmount';
import type { BrovikJobRequest } from '../../../records/work/jobRequests';
import { type StyleReference, styleReferenceOf } from '../../../records/work/styleReferences';
import { workspaceAlert } from '../../../workspace/alerts';
import { frame } from '../../../workspace/frame';
import { MediaPreview } from '../../../workspace/screens/MediaPreview';
import { useOpenRecord } from '../../../workspace/screens/useOpenRecord';
import { useShownPicture } from '../../../workspace/screens/useShownPicture';
import { useWorkspace } from '../../../workspace/screens/useWorkspace';
import { resumeAccepted } from '../../acceptance';
import { clientNameOf } from '../../businessTerms';
import { incomingRequestOf } from '../../jobRequests';
import { isMarketPurchase } from '../../terms';
import { constructionFacts, fabricFacts, measurementFacts } from '../../wishFacts';
import { StyleMedia } from '../StyleMedia';
import { AgreementPanel } from './AgreementPanel';
import { jobRequestStages, stageOf } from './stageBadges';

/** All that a client has sent, and the bargain about it. Follows the request as it is stored. */
export function RequestDetailsScreen() {
  const workspace = useWorkspace();
  const request = useOpenRecord('requestDetail', incomingRequestOf);
  // Without a matching record, for example after the request was deleted, nothing is drawn.
  if (!request) return null;
  const stage = stageOf(request);
  const { label, color } = jobRequestStages[stage];
  // The two blocks at the end exclude each other, as stage has one value. In a stage that neither
  // names, the page just shows the request.
  return (
    <Screen
      aboveTabs
      header={
        <RecordHeader
          title="Request Details"
          note={clientNameOf(request)}
          state={label}
          stateColor={color}
          onBack={() => frame.change(workspace, { requestDetail: null })}
        />
      }
    >
      <Client request={request} />
      {isMarketPurchase(request) ? <Garment request={request} /> : <Job request={request} />}
      {(stage === 'pending_review' || stage === 'negotiating') && (
        <AgreementPanel request={request} />
      )}
      {stage === 'technical_confirmed' && (
        <Button
          label={
            isMarketPurchase(request) ? 'Open Proforma Invoice' : 'Fill Financials → Open Order'
          }
          onPress={() => resumeAccepted(workspace, request)}
        />
      )}
    </Screen>
  );
}

interface SectionProps {
  request: BrovikJobRequest;
}

/** How a garment is to be made. */
const Job = ({ request }: SectionProps) => (
  <>
    <Brief request={request} />
    <Fabric request={request} />
    <Styles request={request} />
    <Part
      title="TRYON NOTE"
      note="Fit, styling and visualisation instructions."
      text={request.tryonNote || 'No TryOn note supplied for this request.'}
    />
    <Part
      title="Additional Notes"
      note="Other instructions supplied by the client."
      text={request.clientNote || 'No additional client note supplied.'}
    />
    <Measurements request={request} />
  </>
);

interface PartProps {
  title: string;
  note?: string;
  text?: string;
  children?: ReactNode;
}

/**
 * text and children can both be given. Parts with a list pass an empty text when there is
 * something to show and a notice when there isn't. Boolean() matters because an empty string would
 * otherwise end up directly in a View, and React Native wants text inside Text.
 */
const Part = ({ title, note, text, children }: PartProps) => (
  <Card style={styles.part}>
    <View>
      <SectionLabel>{title}</SectionLabel>
      {Boolean(note) && (
        <Text variant="note" color="mutedText">
          {note}
        </Text>
      )}
    </View>
    {Boolean(text) && <Text>{text}</Text>}
    {children}
  </Card>
);

function Client({ request }: SectionProps) {
  const workspace = useWorkspace();
  const name = clientNameOf(request);
  const phone = request.clientPhone;
  // The failure is handled here, so the button can drop the promise without leaving a rejection
  // unhandled.
  const call = () =>
    openDialer(phone).catch(() =>
      workspaceAlert(
        workspace,
        'error',
        'Call Failed',
        'This number could not be opened in the phone dialler.',
      ),
    );
  // An empty phone number hides both the number and the call button, so openDialer isn't reached
  // without one. Messages go by uid and remain possible.
  return (
    <Part title="CLIENT">
      <View style={styles.line}>
        <Avatar name={name} seed={request.senderUid} uri={request.fromPhoto} />
        <View style={styles.fill}>
          <Text variant="strong">{name}</Text>
          {phone !== '' && (
            <Text variant="note" color="mutedText">
              {groupNumber(phone)}
            </Text>
          )}
        </View>
      </View>
      <ButtonRow>
        <MessageButton partner={{ uid: request.senderUid, name, phone }} />
        {phone !== '' && (
          <Button
            compact
            kind="quiet"
            icon="call-outline"
            label="Call"
            onPress={() => void call()}
          />
        )}
      </ButtonRow>
    </Part>
  );
}

interface PictureProps {
  label: string;
  uri: string | null;
  sequence: string;
}

/**
 * Draws nothing without an address, so callers can pass an empty or null one unchecked. Both hooks
 * must stay above that return, because React needs the same hooks in the same order on each
 * drawing.
 */
function Picture({ label, uri: address, sequence }: PictureProps) {
  const [isOpen, setOpen] = useState(false);
  const shownPicture = useShownPicture();
  if (!address) return null;
  const uri = shownPicture(address);
  // Thumbnail and preview use the same resolved uri. The thumbnail fills a fixed height and is
  // cropped from the top edge, so a tall picture loses its lower part; the preview is mounted just
  // while it is open.
  return (
    <>
      <Touchable
        accessibilityLabel={label}
        accessibilityRole="imagebutton"
        feedback="fade"
        onPress={() => setOpen(true)}
      >
        <Image source={uri} contentFit="cover" contentPosition="top" style={styles.picture} />
      </Touchable>
      {isOpen && (
        <MediaPreview media={{ type: 'image', uri, sequence }} onClose={() => setOpen(false)} />
      )}
    </>
  );
}

function Brief({ request }: SectionProps) {
  // The snapshot is read through fieldsOf and textOf instead of by typed properties, and the
  // checks below compare with '' to leave out what it doesn't contain.
  const garment: Fields = fieldsOf(request.garmentSnapshot);
  const category = textOf(garment.category);
  const about = textOf(garment.description);
  const image = useGarmentPicture()(request);
  // The heading takes the first name that isn't empty: with no garmentType and a snapshot named
  // 'Kaftan' it says Kaftan, and with neither it says Garment.
  return (
    <Part
      title="GARMENT / JOB BRIEF"
      note="Client-submitted garment and construction requirements."
    >
      <Picture label="Garment" uri={image} sequence="GARMENT" />
      <View>
        <Text variant="heading">{request.garmentType || textOf(garment.name) || 'Garment'}</Text>
        {category !== '' && (
          <Text variant="note" color="mutedText">
            {category}
          </Text>
        )}
      </View>
      {about !== '' && <Text color="softText">{about}</Text>}
      {request.description !== '' && (
        <View>
          <SectionLabel>REQUEST DESCRIPTION</SectionLabel>
          <Text>{request.description}</Text>
        </View>
      )}
      <Facts
        tight
        facts={[
          ...constructionFacts(request),
          {
            label: 'Delivery',
            value: request.deliveryMethod === 'delivery' ? 'Delivery' : 'Pickup',
          },
        ]}
      />
    </Part>
  );
}

/** One of the market, as it was when the buyer asked for it. */
function Garment({ request }: SectionProps) {
  // The snapshot may be absent. Size and fabric then become empty texts, which the filter below
  // removes, and the heading falls back to the request's garmentType.
  const garment = request.marketListingSnapshot;
  const facts = [
    { label: 'Size / Fit', value: garment?.sizeNote ?? '' },
    { label: 'Fabric', value: garment?.material ?? '' },
    { label: 'Asking Price', value: formatAmount(garment?.askingPrice) },
  ];
  return (
    <Part title="GARMENT">
      <Picture label="Garment" uri={request.garmentImage} sequence="GARMENT" />
      <Text variant="heading">{garment?.title || request.garmentType}</Text>
      <Facts tight facts={facts.filter(({ value }) => value !== '')} />
    </Part>
  );
}

const Fabric = ({ request }: SectionProps) => (
  <Part title="FABRIC" note="Client-submitted fabric specification and reference.">
    <Facts tight facts={fabricFacts(request)} />
    <Picture label="Fabric" uri={request.fabricImage} sequence="FABRIC" />
  </Part>
);

function Styles({ request }: SectionProps) {
  // References without an address are dropped before counting. If two are listed and one has no
  // uri, one is shown; if none is left, the single styleImage steps in with sequence '1'. It is
  // not added to a list that has entries, so the same picture can't appear twice that way.
  const listed = request.styleReferences.map(styleReferenceOf).filter(({ uri }) => uri);
  const single: StyleReference[] = request.styleImage
    ? [{ type: 'image', uri: request.styleImage, sequence: '1' }]
    : [];
  const references = listed.length ? listed : single;
  return (
    <Part
      title="STYLE REFERENCE"
      note="Visual reference supplied by the client."
      text={references.length ? '' : 'No style references supplied.'}
    >
      <StyleMedia references={references} />
    </Part>
  );
}

function Measurements({ request }: SectionProps) {
  const supplied = measurementFacts(request);
  const count = supplied.length;
  // The ending follows the count: 1 gives '1 saved measurement supplied.', while 0 and 2 take the
  // plural. At 0, the notice replaces the table of facts.
  return (
    <Part
      title="MEASUREMENTS"
      note={`${count} saved measurement${count === 1 ? '' : 's'} supplied.`}
      text={count ? '' : 'No measurements were supplied.'}
    >
      {count > 0 && <Facts tight facts={supplied} />}
    </Part>
  );
}

const styles = StyleSheet.create({
  part: { gap: spacing.snug },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flex: 1 },
  picture: { height: 180, borderRadius: radii.medium },
});

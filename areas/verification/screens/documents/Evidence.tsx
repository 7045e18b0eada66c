/*
 * Lays out the evidence page and decides what each section shows and whether it can be changed.
 * The flags come from describeDocuments on each render, the cards turn them into their done, busy
 * and disabled states, and a press calls a step on the documents object, whose store then redraws
 * the page. The face recording takes a longer route: the card opens the overlay, and the overlay's
 * callbacks bring the recording back to the documents object. The NIN field and the portrait panel
 * handle their own input.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { useStore } from 'zustand';

import { inWords } from '@/base/inWords';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { type Documents, describeDocuments } from '../../documents/documents';
import { beginCapture, discardCapture, submitCapture } from '../../documents/liveEvidence';
import { chooseDocument } from '../../documents/steps';
import { HVIlluminatedSelfieCapture } from '../capture/HVIlluminatedSelfieCapture';
import { Notice, Part, Step } from '../pieces';
import { NinEntry } from './NinEntry';
import { PortraitPanel } from './PortraitPanel';
import { UploadCard } from './UploadCard';

/** The identity number, the documents, the face and the portrait. */
export function Evidence({ documents }: { documents: Documents }) {
  // Takes the whole state, since describeDocuments derives its flags from it. A narrower selector
  // could leave the cards out of date.
  const state = useStore(documents.store);
  // Decides alone whether the overlay is mounted. Closing it just clears this flag and tells the
  // documents object nothing; a retake and a finished recording are what reach that object.
  const [isCapturing, setCapturing] = useState(false);
  // The front card counts as done with either a new upload id or a document already on record. The
  // back card has only its upload id to go by.
  const { progress, uploadIds } = state;
  // Holds the names of the running tasks. Each card looks for its own, so an upload of the front
  // shows a spinner there and leaves the back card free to be pressed.
  const { busy } = useStore(documents.tasks.store);
  // One flag, open.document, governs both sides of the document, while open.face governs the
  // recording. A country such as GH brings up the nationality error, but that error locks nothing
  // by itself: the cards follow open.
  const { country, hasDocument, hasFace, isFaceDone, open } = describeDocuments(state);
  // Undefined without a correction, and an empty list joins to an empty text; the || below turns
  // the latter into "None". Since map also passes the index, an optional second parameter added to
  // inWords would receive it here.
  const sections = progress?.correction?.sections.map(inWords);
  // A locked case adds a banner at the top but doesn't cut the page short, so the sections below
  // are still drawn and rely on open to refuse changes. The status button pushes its screen, so
  // Back returns here.
  return (
    <>
      {progress?.locked && (
        <>
          <Banner
            kind="info"
            message="The server currently has this case under review. No data will be discarded. Return to Human Verification to check for correction instructions."
          />
          <Button
            kind="quiet"
            compact
            label="Check status"
            onPress={() => router.push('/human-verification')}
          />
        </>
      )}
      <Step
        n="NIGERIAN IDENTITY · 3 OF 6"
        title="National Identification Number (NIN)"
        body="NIN is the identity method for Nigerian applicants. Review your existing evidence and replace only the information requested by Ridaviv Ozozaz. Nothing is submitted automatically."
      />
      <Notice text="Identity method: NIN · Nigeria (NG). Orvanta will not claim a government-record match until the authorized check actually succeeds." />
      {country !== '' && country !== 'NG' && (
        <Banner
          kind="error"
          message="This NIN workflow is for Nigeria only. Return to your identity details if your nationality is incorrect."
        />
      )}
      {progress?.correction && (
        <Notice
          icon="alert-circle-outline"
          text={`Requested by Ridaviv Ozozaz: ${progress.correction.reason}\nEditable: ${sections?.join(', ') || 'None'}`}
        />
      )}
      {(hasDocument || hasFace) && (
        <Text variant="note" color="softText">
          Previously saved evidence is retained. You may replace it below, or continue to review
          other corrections. Saved does not mean newly verified.
        </Text>
      )}
      {progress && hasFace && !hasDocument && (
        <Text variant="note" color="softText">
          If your previously uploaded document was a passport, licence or another ID, it cannot be
          reused as Nigerian NIN evidence. Replace it with the required NIN evidence.
        </Text>
      )}

      <Part
        title="Enter your NIN"
        text="Your National Identification Number must have exactly 11 digits. It stays private and is never displayed on your public profile."
      />
      <NinEntry documents={documents} />

      <Text variant="heading">NIN supporting evidence</Text>
      <UploadCard
        required
        title="NIN document evidence"
        detail="Use a valid NIN document where the application requires supporting evidence."
        done={uploadIds.front !== undefined || hasDocument}
        busy={busy.includes('front')}
        disabled={!open.document}
        onPress={() => chooseDocument(documents, 'front')}
      />
      <UploadCard
        title="Back of NIN document (if applicable)"
        detail="Only if the document has relevant information on its back."
        done={uploadIds.back !== undefined}
        busy={busy.includes('back')}
        disabled={!open.document}
        onPress={() => chooseDocument(documents, 'back')}
      />
      <Notice
        icon="information-circle-outline"
        text="Government ID portrait: this means the face photograph printed on your official ID, not a separate passport or full-body photograph. Keep the complete front of the ID visible, including its edges and printed portrait. Ridaviv Ozozaz may examine the document portrait alongside your private live recording."
      />

      <Text variant="heading">Finally, show us you.</Text>
      <Notice
        icon="videocam-outline"
        text="Record one 15-second live camera video: forward, left, right, up and down. HV extracts a clear frame for ID comparison. No separate selfie is required."
      />
      <UploadCard
        required
        title="15-second live face capture"
        detail="Face forward, left, right, up and down. HV selects one clear image from this same recording for government-ID comparison, then submits the private evidence automatically."
        done={isFaceDone}
        busy={busy.includes('live')}
        disabled={!open.face}
        onPress={() => {
          // Comes before the overlay is mounted, so the documents object has begun its side before
          // a callback can arrive from a recording.
          beginCapture(documents);
          // Mounts the overlay, which makes a fresh capture. Its callbacks use just the setter and
          // the documents object, both stable, so it does no harm that the overlay keeps the first
          // ones it gets.
          setCapturing(true);
        }}
      />
      <HVIlluminatedSelfieCapture
        visible={isCapturing}
        onClose={() => setCapturing(false)}
        onRetake={() => discardCapture(documents)}
        onCapture={(...evidence) => submitCapture(documents, ...evidence)}
      />

      <PortraitPanel />
      <Text variant="caption" color="mutedText">
        Live video and a comparison image extracted from it are private identity evidence, not
        automatic proof of identity or provider-certified liveness. Public profile portrait approval
        is separate.
      </Text>
    </>
  );
}

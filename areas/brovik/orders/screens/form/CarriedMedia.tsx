/*
 * Shows the pictures and style references that come along when an accepted request is turned into
 * a job order. One function gathers them from the form, and both the test and the section use it,
 * so they agree on what counts as media. The section then looks up the address to draw for each
 * one and opens the tapped tile in a preview.
 */
import { useState } from 'react';

import { FormSection } from '@/ui/forms/FormSection';
import { MediaTiles } from '@/ui/records/MediaTiles';
import { Text } from '@/ui/Text';
import { type StyleReference, styleReferenceOf } from '../../../records/work/styleReferences';
import { MediaPreview } from '../../../workspace/screens/MediaPreview';
import { useShownPicture } from '../../../workspace/screens/useShownPicture';
import type { JobFormState } from '../../jobForm';
import { useJobForm } from './useJobForm';

/**
 * The garment comes first, then the fabric, then the styles in their own order. A missing picture
 * becomes '' and is filtered out: with no garment, one fabric picture and two styles, three
 * entries remain.
 */
function carriedMedia({ garmentImage, fabricImage, styleReferences }: JobFormState) {
  const pictures: StyleReference[] = [
    { type: 'image', uri: garmentImage ?? '', sequence: 'GARMENT' },
    { type: 'image', uri: fabricImage ?? '', sequence: 'FABRIC' },
    ...styleReferences.map(styleReferenceOf),
  ];
  return pictures.filter(({ uri }) => uri);
}

/**
 * Media alone isn't enough: the form must also have started from an accepted request, which
 * acceptedOrderSeed shows.
 */
export const hasCarriedMedia = (form: JobFormState): boolean =>
  form.acceptedOrderSeed !== null && carriedMedia(form).length > 0;

/** What the client has sent with the request. */
export function CarriedMedia() {
  const { form } = useJobForm();
  const [shown, setShown] = useState<StyleReference | null>(null);
  const shownPicture = useShownPicture();
  // The spread makes copies, so the form keeps its original addresses. Don't filter the tiles
  // separately after this step, because onOpen gives an index into this very list.
  const media = carriedMedia(form).map((each) => ({ ...each, uri: shownPicture(each.uri) }));
  return (
    <FormSection title="INCOMING MEDIA · CARRIED INTO JOB ORDER">
      <MediaTiles
        media={media}
        name="Reference"
        onOpen={(index) => setShown(media[index] ?? null)}
      />
      <Text variant="caption" color="mutedText">
        Garment, fabric and all accepted style references remain attached to this job.
      </Text>
      {shown && <MediaPreview media={shown} onClose={() => setShown(null)} />}
    </FormSection>
  );
}

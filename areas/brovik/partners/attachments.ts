import { inWords } from '@/base/inWords';
import { sharedFileAddress } from '@/server/storageDownloads';
import { type SharedAttachment, sharedAttachmentOf } from '../records/work/sharedWork';
import { type StyleReference, styleReferenceOf } from '../records/work/styleReferences';
import type { SubletTerms } from '../records/work/subletOffers';
import type { BrovikSublet } from '../records/work/sublets';

/** What helps to make the garment. An order may have others, such as proofs of payment. */
const productionTypes = [
  ...['style_image', 'fabric_image', 'garment_image', 'reference_image', 'production_image'],
];

interface Attachment {
  name: string;
  type: string;
  /** Null if this phone must not load it. */
  uri: string | null;
}

/** How the garment should look, as far as it was shared. */
export const sharedStylesOf = (terms: SubletTerms): StyleReference[] =>
  terms.styleReferencesSnapshot.flatMap((row) => {
    const reference = styleReferenceOf(row);
    const uri = sharedFileAddress(reference.uri);
    return uri ? [{ ...reference, uri }] : [];
  });

const attachmentOf = ({ type, name, url }: SharedAttachment): Attachment => ({
  name: name || inWords(type),
  type: inWords(type),
  uri: sharedFileAddress(url),
});

/** The other pictures of the order. */
export function attachmentsOf(sublet: BrovikSublet): Attachment[] {
  const styles = sharedStylesOf(sublet).map(({ uri }) => uri);
  return sublet.productionAttachmentsSnapshot
    .map(sharedAttachmentOf)
    .filter(({ type }) => productionTypes.includes(type))
    .map(attachmentOf)
    .filter(({ uri }) => !uri || !styles.includes(uri));
}

import { shareFile, shareVCard } from '../export/shareFile';
import { download } from '../service/cards';
import { ensureSaved } from './editing';
import { type Studio, tell, workOnCard } from './studio';

const mimeTypes = { png: 'image/png', pdf: 'application/pdf' };

/** Offers the card to other apps: the side that shows as a picture, or both as pages. */
export async function exportCard(studio: Studio, format: 'png' | 'pdf'): Promise<void> {
  const { card, side } = studio.store.getState();
  if (!card) return;
  await workOnCard(studio, async () => {
    // What others see of a published card doesn't change by the way.
    const saved = card.status === 'published' ? card : await ensureSaved(studio);
    if (!saved) return;
    const content = await download(saved.id, format, format === 'pdf' ? 'both' : side);
    const name = `Orvanta-BCG-${saved.id}-${side}.${format}`;
    const file = { name, content, mimeType: mimeTypes[format] };
    if (!(await shareFile(file, saved.title))) return;
    tell(studio, `Current card revision ${saved.version} exported: ${name}`);
  });
}

/** Rejects when it fails, so that the form can show why. */
export async function exportContact(studio: Studio, text: string): Promise<void> {
  const name = `Orvanta-BCG-Contact-${Date.now()}.vcf`;
  if (!(await shareVCard(name, text, 'Contact file'))) return;
  tell(studio, `Private contact file created: ${name}. Open it with Android Contacts to import.`);
}

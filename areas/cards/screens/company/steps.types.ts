import type { BcgCardDocument } from '@/contract/cards/document';
import type { PickedImage } from '@/platform/media/imageLibrary';
import type { BcgBusinessDetails } from '../../company/details';

/** What every step of the wizard gets. */
export interface StepProps {
  details: BcgBusinessDetails;
  onChange: (part: Partial<BcgBusinessDetails>) => void;
  logo: PickedImage | null;
  onLogo: (logo: PickedImage) => void;
  onMessage: (message: string) => void;
  /** The card as the details make it; null while they can't. */
  document: BcgCardDocument | null;
}

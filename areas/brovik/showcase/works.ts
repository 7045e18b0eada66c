import type { Fields } from '@/base/fields';
import { plainLetters } from '@/base/plainLetters';
import { sharedFileAddress } from '@/server/storageDownloads';
import type { BrovikCatalogItem } from '../records/showcase/catalogue';
import { type CatalogMedia, catalogMediaOf } from '../records/showcase/media';

/** A finished work, or a garment on the market. */
interface Shown {
  media: Fields[];
  image?: string;
}

// A work that an older version of the app has kept on the phone may have none.
export const mediaOf = ({ media = [] }: Shown): CatalogMedia[] => media.map(catalogMediaOf);

/** The address of its first picture, or "". */
export function coverOf(work: Shown): string {
  const picture = mediaOf(work).find(({ type }) => type === 'image');
  return sharedFileAddress(picture?.url || (work.image ?? '')) ?? '';
}

export const garmentOfWork = ({ garmentType }: BrovikCatalogItem): string =>
  garmentType || 'Garment';

/** Whether the work's texts contain what was typed. */
export function isFound(work: BrovikCatalogItem, search: string): boolean {
  const { jobTitle, garmentType, description, relatedOrderNo } = work;
  const texts = plainLetters([jobTitle, garmentType, description, relatedOrderNo].join(' '));
  return texts.includes(plainLetters(search.trim()));
}

export const sources = [
  { value: 'orvanta_order', label: 'Orvanta Order' },
  { value: 'external_job', label: 'External Job' },
  { value: 'other', label: 'Other' },
] as const;

export const consents = [
  { value: 'allowed', label: 'Allowed' },
  { value: 'not_recorded', label: 'Not Recorded' },
  { value: 'restricted', label: 'Restricted' },
  { value: 'withdrawn', label: 'Withdrawn' },
] as const;

export const visibilities = [
  { value: 'private', label: 'Private (only you)' },
  { value: 'client_visible', label: 'Visible to clients' },
  { value: 'hidden', label: 'Hidden from showroom' },
] as const;

export const labelOfSource = (source: string): string =>
  sources.find(({ value }) => value === source && value !== 'other')?.label ?? 'Other Source';

/** How well it is known where a work comes from. */
export function readinessOf({ verificationReadiness }: BrovikCatalogItem): string {
  if (verificationReadiness === 'orvanta_order_linked') return 'Verification-ready';
  return verificationReadiness === 'external_self_declared'
    ? 'External / Self-declared'
    : 'Source recorded';
}

const units = [
  { size: 1_073_741_824, name: 'GB' },
  { size: 1_048_576, name: 'MB' },
  { size: 1024, name: 'KB' },
];

export function formatCatalogBytes(bytes: number): string {
  const unit = units.find(({ size }) => bytes >= size);
  return unit ? `${(bytes / unit.size).toFixed(1)} ${unit.name}` : `${Math.round(bytes)} B`;
}

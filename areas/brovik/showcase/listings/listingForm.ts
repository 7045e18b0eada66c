import { isSame, numberOf } from '@/base/fields';
import { typedAmount } from '../../records/money/formatAmount';
import type { BrovikMarketListing } from '../../records/showcase/market';
import { giveUpPictures } from '../../workspace/pictures';
import { slice } from '../../workspace/slices';
import type { Workspace } from '../../workspace/workspace.types';
import { isFixedPrice } from './listing';
import { market } from './market';

/** A photo or a video that buyers inspect a garment by. */
export interface MarketListingMedia {
  id: string;
  type: 'image' | 'video';
  url: string;
  storageBucket: string;
  storagePath: string;
  mimeType: string;
  sizeBytes: number;
  durationSeconds: number;
  createdAt: number;
}

/** A listing as it is being written. Numbers are kept as they were typed. */
export interface MarketListingFormState {
  formListingId: string;
  /** Null for a new listing. */
  editedListing: BrovikMarketListing | null;
  /** A new listing as it was sent, while nobody knows whether it has arrived. */
  sent: MarketListingFormState | null;
  /** Something was typed or added that isn't saved yet. */
  isChanged: boolean;
  /** From 1. */
  step: number;
  garment: string;
  garmentSearch: string;
  sizePreset: string;
  measurementUnit: 'cm' | 'in';
  measurements: Readonly<Record<string, string>>;
  fitNote: string;
  fabric: string;
  /** "" for a fabric that isn't in the library. */
  fabricId: string;
  fabricSearch: string;
  quantity: string;
  condition: string;
  features: readonly string[];
  description: string;
  inspectionNote: string;
  listingStatus: 'live' | 'paused';
  askingPrice: string;
  pricingMode: 'bargainable' | 'fixed';
  minimumPrice: string;
  autoDeclineBelow: string;
  media: readonly MarketListingMedia[];
  /** Where the files lie that were stored for this form, also those that were taken out again. */
  uploaded: readonly string[];
}

const emptyForm: MarketListingFormState = {
  formListingId: '',
  editedListing: null,
  sent: null,
  isChanged: false,
  step: 1,
  garment: '',
  garmentSearch: '',
  sizePreset: '',
  measurementUnit: 'in',
  measurements: {},
  fitNote: '',
  fabric: '',
  fabricId: '',
  fabricSearch: '',
  quantity: '1',
  condition: 'new',
  features: [],
  description: '',
  inspectionNote: '',
  listingStatus: 'live',
  askingPrice: '',
  pricingMode: 'bargainable',
  minimumPrice: '',
  autoDeclineBelow: '',
  media: [],
  uploaded: [],
};

const newListing = 'new';

export const newListingId = ({ me }: Workspace): string => `MKT-${me}-${Date.now()}`;

interface ListingForms {
  marketView: 'browse' | 'listing_form';
  /** The name of the open form. */
  openForm: string;
  /** Also those that were left unfinished, by the listing's id. A new one is called "new". */
  forms: Readonly<Record<string, MarketListingFormState>>;
}

/** The phone keeps what was typed until it is saved. */
export const listingForms = slice<ListingForms>(
  'listingForms',
  () => ({ marketView: 'browse', openForm: '', forms: {} }),
  ['forms'],
);

export const openFormOf = ({ forms, openForm }: ListingForms): MarketListingFormState =>
  forms[openForm] ?? emptyForm;

const setForm = (workspace: Workspace, name: string, form: MarketListingFormState): void =>
  listingForms.change(workspace, ({ forms }) => ({ forms: { ...forms, [name]: form } }));

export const changeListing = (
  workspace: Workspace,
  change: Partial<MarketListingFormState>,
): void => {
  const now = listingForms.of(workspace);
  setForm(workspace, now.openForm, { ...openFormOf(now), isChanged: true, ...change });
};

/** To the listing's form, also if the seller has left it while the file was sent. */
export const addListingMedia = (
  workspace: Workspace,
  listingId: string,
  added: MarketListingMedia,
): void => {
  const forms = Object.entries(listingForms.of(workspace).forms);
  const [name, form] = forms.find(([, { formListingId }]) => formListingId === listingId) ?? [];
  if (!name || !form) return;
  const media = [...form.media, added];
  const uploaded = [...(form.uploaded ?? []), added.storagePath];
  setForm(workspace, name, { ...form, media, uploaded, isChanged: true });
};

export const openStep = (workspace: Workspace, step: number): void => {
  const now = listingForms.of(workspace);
  setForm(workspace, now.openForm, { ...openFormOf(now), step });
};

function openForm(workspace: Workspace, name: string, fresh: MarketListingFormState): void {
  const unfinished = listingForms.of(workspace).forms[name];
  setForm(workspace, name, unfinished ?? fresh);
  listingForms.change(workspace, { openForm: name, marketView: 'listing_form' });
}

/** Whether the form is the same as when it was sent. */
const isAsSent = ({ sent, ...form }: MarketListingFormState): boolean =>
  sent !== null && isSame({ ...form, step: 0 }, { ...sent, sent: undefined, step: 0 });

/** Goes on with an unfinished one, unless it is on the market though its answer was lost. */
export function openNewListing(workspace: Workspace): void {
  const form = listingForms.of(workspace).forms[newListing];
  const { marketListings } = market.of(workspace);
  const stored = form && marketListings.find(({ id }) => id === form.formListingId);
  if (stored && isAsSent(form)) forgetForm(workspace, newListing, stored);
  openForm(workspace, newListing, { ...emptyForm, formListingId: newListingId(workspace) });
}

export const editMarketListing = (workspace: Workspace, listing: BrovikMarketListing): void =>
  openForm(workspace, listing.id, formOf(listing));

const filesOf = ({ media }: { media: unknown }): string[] =>
  (media as MarketListingMedia[]).flatMap(({ storagePath }) => storagePath || []);

/** Forgets what was typed, and closes the form if it is open. Its files go, but for those that were saved. */
export function forgetForm(
  workspace: Workspace,
  name: string,
  saved?: BrovikMarketListing | null,
): void {
  // One that an older version has kept lacks some fields.
  const form = { ...emptyForm, ...listingForms.of(workspace).forms[name] };
  const shown = saved ?? form.editedListing;
  const known = [...form.uploaded, ...(form.editedListing ? filesOf(form.editedListing) : [])];
  const kept = shown ? filesOf(shown) : [];
  giveUpPictures(
    workspace,
    known.filter((path) => !kept.includes(path)),
  );
  listingForms.change(workspace, ({ forms, openForm: open, marketView }) => {
    const { [name]: _, ...others } = forms;
    return { forms: others, marketView: name === open ? 'browse' : marketView };
  });
}

/** Back to the market. What was typed waits there. */
export function closeListingForm(workspace: Workspace): void {
  const now = listingForms.of(workspace);
  if (openFormOf(now).isChanged) listingForms.change(workspace, { marketView: 'browse' });
  else forgetForm(workspace, now.openForm);
}

/** Begins anew with what is stored, or with an empty form. */
export function startOver(workspace: Workspace): void {
  const now = listingForms.of(workspace);
  const { editedListing } = openFormOf(now);
  const stored = market.of(workspace).marketListings.find(({ id }) => id === editedListing?.id);
  forgetForm(workspace, now.openForm);
  if (editedListing) editMarketListing(workspace, stored ?? editedListing);
  else openNewListing(workspace);
}

/** Zero stands for none. */
const editedAmount = (amount: number | null | undefined) => typedAmount(numberOf(amount) || null);

/** The form as it is opened for a stored listing. */
export const formOf = (listing: BrovikMarketListing): MarketListingFormState => {
  const garment = listing.garmentType || listing.title;
  const fabric = listing.material;
  return {
    ...emptyForm,
    formListingId: listing.id,
    editedListing: listing,
    ...{ garment, garmentSearch: garment },
    sizePreset: listing.marketSizePreset,
    measurementUnit: listing.marketMeasurementUnit === 'cm' ? 'cm' : 'in',
    measurements: listing.marketMeasurements,
    fitNote: listing.fitNote,
    ...{ fabric, fabricSearch: fabric },
    fabricId: listing.globalFabricId,
    quantity: String(listing.quantity),
    condition: listing.condition || emptyForm.condition,
    features: listing.features,
    description: listing.description,
    inspectionNote: listing.inspectionNote,
    listingStatus: listing.status === 'paused' ? 'paused' : 'live',
    askingPrice: editedAmount(listing.askingPrice),
    pricingMode: isFixedPrice(listing) ? 'fixed' : 'bargainable',
    minimumPrice: editedAmount(listing.minimumAcceptablePrice),
    autoDeclineBelow: editedAmount(listing.autoDeclineBelow),
    media: listing.media as unknown as MarketListingMedia[],
  };
};

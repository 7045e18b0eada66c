/*
 * Checks the seller's listing form, turns it into a record and stores it as a market listing.
 * advanceListingStep runs the checks of the open step, while saveMarketListing runs a list of its
 * own over the whole form, whichever step is open. A save notes in the form what it sends, waits
 * for the server, puts the answer at the top of the market's list and only then forgets the form.
 * Pausing a listing or offering it again needs no form and changes the stored listing directly.
 */
import { PlainFailure } from '@/base/failure';
import { type Fields, fieldsOf, numberOf } from '@/base/fields';
import {
  type BrovikMarketListing,
  updateMarketListingStatus,
  upsertMarketListing,
} from '../../records/showcase/market';
import { amountOf } from '../../requests/terms';
import { workspaceAlert } from '../../workspace/alerts';
import { business } from '../../workspace/business/business';
import type { Workspace } from '../../workspace/workspace.types';
import {
  changeListing,
  forgetForm,
  formOf,
  listingForms,
  type MarketListingFormState,
  newListingId,
  openFormOf,
  openStep,
} from './listingForm';
import { market } from './market';

const lastStep = 7;

/**
 * Each key is looked up in the form's measurements, which go into the metadata under the same
 * keys. The order here is the order in the size note.
 */
export const measurementFields = [
  { key: 'chest', label: 'Chest / Bust' },
  { key: 'waist', label: 'Waist' },
  { key: 'hip', label: 'Hip' },
  { key: 'shoulder', label: 'Shoulder' },
  { key: 'sleeve', label: 'Sleeve Length' },
  { key: 'garmentLength', label: 'Garment Length' },
  { key: 'trouserLength', label: 'Trouser Length' },
  { key: 'inseam', label: 'Inseam' },
] as const;

/** "M · Chest / Bust 40 in · slim fit" */
function sizeNoteOf(form: MarketListingFormState): string {
  const { sizePreset, measurements, measurementUnit, fitNote } = form;
  const measured = measurementFields.map(({ key, label }) => {
    const text = measurements[key]?.trim();
    return text ? `${label} ${text} ${measurementUnit}` : '';
  });
  // Custom names no size, so it is dropped like a blank measurement. With Custom, a chest of 40
  // and no fit note, what remains is "Chest / Bust 40 in".
  const parts = [sizePreset === 'Custom' ? '' : sizePreset, ...measured, fitNote.trim()];
  return parts.filter(Boolean).join(' · ');
}

/**
 * Whole pieces, and never below zero: a quantity of 2.9 counts as 2 and one of -1 as 0, which
 * quantityCheck then turns down.
 */
const piecesOf = ({ quantity }: MarketListingFormState) =>
  Math.max(0, Math.trunc(numberOf(quantity)));

/** What a seller would go down to. Nobody bargains for a fixed price. */
const limitsOf = ({ pricingMode, minimumPrice, autoDeclineBelow }: MarketListingFormState) =>
  pricingMode === 'fixed'
    ? { minimum: 0, decline: 0 }
    : { minimum: amountOf(minimumPrice), decline: amountOf(autoDeclineBelow) };

/**
 * isWrong returns true when the form fails the check, and the title and message are then shown to
 * the seller.
 */
interface Check {
  isWrong: (form: MarketListingFormState) => boolean;
  title: string;
  message: string;
}

const garmentCheck: Check = {
  isWrong: ({ garment }) => !garment,
  title: 'Garment Required',
  message: 'Select a garment from the existing Orvanta Garment records.',
};
const fabricCheck: Check = {
  isWrong: ({ fabric }) => !fabric.trim(),
  title: 'Fabric Required',
  message: 'Select an existing fabric or add a custom fabric name.',
};
const quantityCheck: Check = {
  isWrong: (form) => piecesOf(form) < 1,
  title: 'Quantity Required',
  message: 'Available quantity must be at least 1.',
};
const priceCheck: Check = {
  isWrong: ({ askingPrice }) => amountOf(askingPrice) <= 0,
  title: 'Price Required',
  message: 'Enter the T/B asking price before continuing.',
};
const mediaCheck: Check = {
  isWrong: ({ media }) => !media.length,
  title: 'Listing Media',
  message: 'Add at least one photo or video so the buyer can inspect the garment.',
};

/** What each step needs before the next one. */
const stepChecks: Readonly<Record<number, readonly Check[]>> = {
  1: [garmentCheck],
  3: [fabricCheck],
  4: [
    quantityCheck,
    {
      isWrong: ({ description }) => !description.trim(),
      title: 'Description Required',
      message: 'Describe the garment, its condition, finish and what the buyer should inspect.',
    },
  ],
  5: [priceCheck],
  6: [mediaCheck],
};

/**
 * Only the first check that fails is told, so the order matters: the asking price is known to be
 * above zero before the limits are compared with it.
 */
const saveChecks: readonly Check[] = [
  garmentCheck,
  fabricCheck,
  { ...priceCheck, message: 'Enter the T/B asking price for this garment.' },
  {
    // With a fixed price both limits are 0, so this and the two auto-decline checks can't fail
    // because of amounts left over from bargaining.
    isWrong: (form) => limitsOf(form).minimum > amountOf(form.askingPrice),
    title: 'Minimum Price',
    message: 'Minimum acceptable price cannot be higher than the asking price.',
  },
  {
    // With a minimum of 40000, a decline of 45000 stops here. With no minimum this check has
    // nothing to compare, and the next one holds the amount against the asking price.
    isWrong(form) {
      const { minimum, decline } = limitsOf(form);
      return minimum > 0 && decline > minimum;
    },
    title: 'Auto-decline Price',
    message: 'Auto-decline amount cannot be higher than the minimum acceptable price.',
  },
  {
    isWrong: (form) => limitsOf(form).decline > amountOf(form.askingPrice),
    title: 'Auto-decline Price',
    message: 'Auto-decline amount cannot be higher than the asking price.',
  },
  { ...quantityCheck, title: 'Listing Quantity' },
  mediaCheck,
];

/** Says what is missing, if anything is. */
function passes(workspace: Workspace, checks: readonly Check[]): boolean {
  const form = openFormOf(listingForms.of(workspace));
  const failed = checks.find(({ isWrong }) => isWrong(form));
  if (failed) workspaceAlert(workspace, 'info', failed.title, failed.message);
  return !failed;
}

export function advanceListingStep(workspace: Workspace): void {
  const { step } = openFormOf(listingForms.of(workspace));
  // A step without an entry, such as 2, has nothing to check and passes at once.
  if (!passes(workspace, stepChecks[step] ?? [])) return;
  // On step 7 this opens step 7 again, so the form never runs past its end.
  openStep(workspace, Math.min(lastStep, step + 1));
}

/**
 * Builds the fields for the server from a form. A save uses it for the new record and also for the
 * listing as it was opened or sent before, so that upsertMarketListing gets them in the same
 * shape. The shop and business name come from the workspace at the time of the call, and updatedAt
 * from the clock.
 */
function recordOf(workspace: Workspace, form: MarketListingFormState): Fields {
  const { editedListing, pricingMode, media } = form;
  const { stableShopId, tailorId, businessName } = business.of(workspace);
  const isFixed = pricingMode === 'fixed';
  const { minimum, decline } = limitsOf(form);
  const fabric = form.fabric.trim();
  const globalFabricId = form.fabricId || null;
  // A new listing carries its quantity in any case. In an edit, "3" in the form against a stored 3
  // leaves the field out, while "5" sends 5.
  const hasNewStock = !editedListing || form.quantity !== String(editedListing.quantity);
  return {
    id: form.formListingId,
    sellerUid: workspace.me,
    shopId: stableShopId || tailorId || workspace.me,
    businessName: businessName || 'Tailor Business',
    title: form.garment.trim(),
    garmentType: form.garment.trim(),
    description: form.description.trim(),
    sizeNote: sizeNoteOf(form),
    colour: null,
    material: fabric,
    globalFabricId,
    // Sales have lowered it meanwhile, perhaps.
    ...(hasNewStock && { quantity: piecesOf(form) }),
    media,
    pricingMode,
    status: form.listingStatus === 'paused' ? 'paused' : 'active',
    metadata: {
      source: 'brovik_market',
      readyToWear: true,
      pricingMode,
      priceNegotiable: !isFixed,
      askingPrice: amountOf(form.askingPrice),
      minimumAcceptablePrice: isFixed ? null : minimum,
      autoDeclineBelow: isFixed ? null : decline,
      marketSizePreset: form.sizePreset || null,
      marketMeasurementUnit: form.measurementUnit,
      marketMeasurements: form.measurements,
      fitNote: form.fitNote.trim() || null,
      fabric: fabric || null,
      globalFabricId,
      condition: form.condition,
      features: form.features,
      inspectionNote: form.inspectionNote.trim() || null,
    },
    updatedAt: Date.now(),
  };
}

/**
 * Notes how a new listing is sent, in case that the answer gets lost: sent again, it is an edit of the same
 * listing. Another garment is another listing.
 */
function asPublished(workspace: Workspace, form: MarketListingFormState): MarketListingFormState {
  if (form.editedListing) return form;
  // A second try with the same garment keeps the id and so writes to the same listing. If the
  // seller changed Agbada to Kaftan after the first try, the Agbada may be stored already, and a
  // new id keeps the Kaftan from replacing it.
  const isOther = form.sent && form.sent.garment !== form.garment;
  const published = isOther
    ? { ...form, formListingId: newListingId(workspace), sent: null }
    : form;
  // The note's own sent is emptied, so that repeated tries don't pack one earlier form inside
  // another.
  changeListing(workspace, {
    formListingId: published.formListingId,
    sent: { ...published, sent: null },
  });
  // This is the form without the note just made: its sent is still that of an earlier try, or
  // null, and the save needs exactly that earlier state.
  return published;
}

/** Offers the garment, or says what is missing. */
export async function saveMarketListing(workspace: Workspace): Promise<void> {
  if (!passes(workspace, saveChecks)) return;
  // Read before the request, so that the form forgotten at the end is the one this save began
  // with, even if the seller has opened another by then.
  const forms = listingForms.of(workspace);
  const form = asPublished(workspace, openFormOf(forms));
  const record = recordOf(workspace, form);
  const { editedListing: opened, sent } = form;
  // If this fails, nothing below runs: the form keeps what was typed, and for a new listing also
  // the note of what was sent, for the next try.
  const stored = await upsertMarketListing(record, [
    opened && recordOf(workspace, formOf(opened)),
    ...(sent ? [recordOf(workspace, sent)] : []),
  ]);
  // The server keeps the limits of the price apart from what it returns.
  const listing = { ...fieldsOf(record.metadata), ...stored };
  // The list may have changed during the request, so it is taken afresh. An edited listing moves
  // to the top and a count of 5 stays 5. One that wasn't in the list makes it 6.
  market.change(workspace, ({ marketListings, listingCount }) => {
    const others = marketListings.filter(({ id }) => id !== stored.id);
    const isNew = others.length === marketListings.length;
    return {
      marketListings: [listing, ...others],
      listingCount: listingCount + (isNew ? 1 : 0),
    };
  });
  forgetForm(workspace, forms.openForm, stored);
  const state = stored.status === 'active' ? 'live in Market' : 'saved';
  workspaceAlert(workspace, 'success', 'Market Listing Saved', `${stored.title} is ${state}.`);
}

/** Keeps a garment back, or offers it again. */
export async function toggleListingStatus(
  workspace: Workspace,
  listing: BrovikMarketListing,
): Promise<void> {
  // Whatever isn't active becomes active, not only what is paused.
  const status = listing.status === 'active' ? 'paused' : 'active';
  const stored = await updateMarketListingStatus(listing.id, status);
  if (!stored) throw new PlainFailure('This listing is no longer there.');
  // The answer is laid over the listing that is shown, so fields it doesn't bring are kept, and
  // the listing stays at its place in the list.
  market.change(workspace, ({ marketListings }) => ({
    marketListings: marketListings.map((each) =>
      each.id === stored.id ? { ...each, ...stored } : each,
    ),
  }));
}

/*
 * Keeps the form in which one finished work is written or changed, and turns it into the record
 * that is stored. Starting or editing a work first discards the form that was there, then fills in
 * a new id or the stored work. Changes to the draft go through changeDraft, which also marks them
 * as unsaved. Saving checks the draft, stores the record, puts the answer into the catalog slice,
 * gives up files that the work no longer shows and empties the form. Deleting a work doesn't touch
 * the form.
 */
import { dayOf } from '@/base/dates';
import { PlainFailure } from '@/base/failure';
import type { Fields } from '@/base/fields';
import type { CatalogMediaType } from '@/contract/catalogMedia';
import { orders } from '../orders/orders';
import {
  type BrovikCatalogItem,
  deleteCatalogWork,
  saveCatalogWork,
} from '../records/showcase/catalogue';
import type { CatalogMedia } from '../records/showcase/media';
import type { BrovikOrder } from '../records/work/orders';
import { askToDiscard, workspaceAlert } from '../workspace/alerts';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';
import { catalog, giveUpMedia } from './catalog';
import { mediaOf } from './works';

export type CatalogStep = 'home' | 'details' | 'media' | 'review' | 'settings' | 'storage';

/** A work as it is being written. */
interface CatalogDraft {
  jobTitle: string;
  garmentType: string;
  fabric: string;
  /**
   * "" if there is none; it is stored as null.
   */
  globalFabricId: string;
  description: string;
  completionDate: string;
  jobSource: string;
  /**
   * Counts only while jobSource is "orvanta_order".
   */
  relatedOrderId: string;
  clientConsent: string;
  visibility: string;
  /**
   * The first picture in this list becomes the work's main image.
   */
  media: readonly CatalogMedia[];
}

interface EntryForm {
  step: CatalogStep;
  /** Of the work that is written or changed. */
  entryId: string;
  /** What is changed, as it was when the form was opened. None for a new work. */
  opened: BrovikCatalogItem | null;
  /** The work as it was sent last, while nobody knows whether it has arrived. */
  sent: Fields | null;
  draft: CatalogDraft;
  /** Something was written or added that isn't saved yet. */
  isChanged: boolean;
  /** What was uploaded for it since the form was opened, also if it was removed again. */
  uploaded: readonly CatalogMedia[];
  /** What is being uploaded, or was so last. */
  uploading: CatalogMediaType | null;
  /**
   * How the latest upload goes, or why it failed.
   */
  status: string;
}

/**
 * The defaults pass the checks on source and consent: an external job needs no order, and a
 * private work needs no consent.
 */
const emptyForm = (): EntryForm => ({
  step: 'home',
  entryId: '',
  opened: null,
  sent: null,
  draft: {
    jobTitle: '',
    garmentType: '',
    fabric: '',
    globalFabricId: '',
    description: '',
    completionDate: '',
    jobSource: 'external_job',
    relatedOrderId: '',
    clientConsent: 'not_recorded',
    visibility: 'private',
    media: [],
  },
  isChanged: false,
  uploaded: [],
  uploading: null,
  status: '',
});

/** The phone keeps it, with the uploads that belong to it. */
export const entryForm = slice('catalogForm', emptyForm, [
  'step',
  'entryId',
  'opened',
  'sent',
  'draft',
  'isChanged',
  'uploaded',
]);

/**
 * Doesn't set isChanged, so someone who only looks through the steps can leave without being
 * asked.
 */
export const openStep = (workspace: Workspace, step: CatalogStep): void =>
  entryForm.change(workspace, { step });

/**
 * Merges only the top level of the draft: whoever changes the media has to pass the whole list.
 */
export const changeDraft = (workspace: Workspace, change: Partial<CatalogDraft>): void =>
  entryForm.change(workspace, ({ draft }) => ({ draft: { ...draft, ...change }, isChanged: true }));

export function startCatalogEntry(workspace: Workspace): void {
  discardCatalogDraft(workspace);
  // Builds on the draft that was just emptied, so discarding has to come first. isChanged stays
  // false: leaving right away asks nothing.
  entryForm.change(workspace, ({ draft }) => ({
    entryId: `CAT-${workspace.me}-${Date.now()}`,
    step: 'details',
    draft: { ...draft, completionDate: dayOf() },
  }));
}

/** Forgets the form. What was uploaded for it is deleted. */
export function discardCatalogDraft(workspace: Workspace): void {
  // Read before the form is emptied, since the id and the uploads are gone afterwards.
  const { entryId, uploaded } = entryForm.of(workspace);
  giveUpMedia(workspace, entryId, uploaded);
  entryForm.change(workspace, emptyForm());
}

/** Back to the works. Asks first if something would be lost. */
export function leaveCatalogForm(workspace: Workspace): void {
  const discard = () => discardCatalogDraft(workspace);
  // With nothing unsaved the form closes at once.
  if (!entryForm.of(workspace).isChanged) return discard();
  const loss = 'What you have written and added here isn’t saved yet.';
  askToDiscard(workspace, loss, discard);
}

/**
 * Source, consent and visibility fall back to those of an empty form. A work with clientConsent ""
 * opens as "not_recorded", for example.
 */
function draftOf(work: BrovikCatalogItem): CatalogDraft {
  const { draft } = emptyForm();
  const { jobTitle, garmentType, fabricType, globalFabricId, description } = work;
  return {
    ...{ jobTitle, garmentType, fabric: fabricType, globalFabricId, description },
    completionDate: work.completionDate,
    jobSource: work.jobSource || draft.jobSource,
    relatedOrderId: work.relatedOrderId,
    clientConsent: work.clientConsent || draft.clientConsent,
    visibility: work.visibility || draft.visibility,
    media: mediaOf(work),
  };
}

export function editCatalogEntry(
  workspace: Workspace,
  work: BrovikCatalogItem,
  step: CatalogStep = 'details',
): void {
  discardCatalogDraft(workspace);
  // Keeping the work in opened lets saving build on its stored fields and find the files that were
  // taken out.
  entryForm.change(workspace, { step, entryId: work.id, opened: work, draft: draftOf(work) });
}

/** The stored work that the form changes. None for a new one. */
export const editedWork = (workspace: Workspace): BrovikCatalogItem | null =>
  entryForm.of(workspace).opened;

/**
 * An id left from an earlier choice is ignored once the source is no longer an order.
 */
export const relatedOrderOf = (workspace: Workspace, draft: CatalogDraft) =>
  draft.jobSource === 'orvanta_order'
    ? orders.of(workspace).orders.find(({ id }) => id === draft.relatedOrderId)
    : undefined;

export const numberOfOrder = (order: BrovikOrder | undefined): string => order?.serialNo ?? '';

/** The fabric comes along. */
export const linkOrder = (workspace: Workspace, order: BrovikOrder): void =>
  changeDraft(workspace, {
    relatedOrderId: order.id,
    fabric: order.fabricType,
    globalFabricId: order.globalFabricId,
  });

/** What is missing in the form, or "". */
export function validateCatalogEntry(draft: CatalogDraft): string {
  // The first problem found is the one returned, so the order here is the order in which people
  // are told.
  if (!draft.jobTitle.trim()) return 'Job title is required.';
  if (!draft.garmentType.trim()) return 'Garment type is required.';
  if (!draft.completionDate.trim()) return 'Completion date is required.';
  if (draft.jobSource === 'orvanta_order' && !draft.relatedOrderId) {
    return 'Select the related Orvanta order.';
  }
  // Only "allowed" will do: "not_recorded" together with "client_visible" is refused, while a
  // private work passes with either.
  if (draft.visibility === 'client_visible' && draft.clientConsent !== 'allowed') {
    return 'Client-visible Catalog work requires recorded client consent.';
  }
  return '';
}

/**
 * A source that isn't listed here, and has no order found for it, is stored as "source_recorded".
 */
const readinessOfSource: Record<string, string> = { external_job: 'external_self_declared' };

/** What is stored of the form. */
function entryOf(workspace: Workspace, draft: CatalogDraft): Fields {
  const { me } = workspace;
  const order = relatedOrderOf(workspace, draft);
  const jobTitle = draft.jobTitle.trim();
  const garmentType = draft.garmentType.trim();
  const fabric = draft.fabric.trim();
  // Numbers each type from 0 by its place in the draft. Picture, video, picture gives the pictures
  // 0 and 1 and the video 0.
  const ofType = (wanted: CatalogMediaType) =>
    draft.media
      .filter(({ type }) => type === wanted)
      .map((each, displayOrder) => ({ ...each, caption: each.label, displayOrder }));
  const [images, videos] = [ofType('image'), ofType('video')];
  // Pictures come before videos here, whatever their order in the draft.
  const media = [...images, ...videos];
  const readiness = order
    ? 'orvanta_order_linked'
    : (readinessOfSource[draft.jobSource] ?? 'source_recorded');
  // The same value goes under several names, such as title, jobTitle and name. They have to change
  // together, or readers of different fields would see different works.
  return {
    catalogKind: 'completed_work_portfolio',
    ...{ title: jobTitle, jobTitle, name: jobTitle },
    ...{ garmentType, category: garmentType },
    ...{ fabricType: fabric, fabric, material: fabric },
    globalFabricId: draft.globalFabricId || null,
    ...{ description: draft.description.trim(), notes: draft.description.trim() },
    completionDate: draft.completionDate.trim(),
    jobSource: draft.jobSource,
    relatedOrderId: order?.id ?? '',
    relatedOrderNo: numberOfOrder(order),
    clientConsent: draft.clientConsent,
    visibility: draft.visibility,
    authenticityStatus: readiness,
    verificationReadiness: readiness,
    ...{ media, images, videos },
    ...{ image: images[0]?.url ?? '', imageUri: images[0]?.url ?? '' },
    mediaSummary: {
      pictureCount: images.length,
      videoCount: videos.length,
      totalBytes: media.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0),
    },
    status: 'active',
    source: 'brovik_catalog_completed_work',
    ...{ ownerUid: me, businessUid: me, tailorUid: me },
  };
}

/**
 * Saving uses it too, so that a changed work doesn't show twice in the list.
 */
const withoutEntry = (works: readonly BrovikCatalogItem[], id: string) =>
  works.filter((work) => work.id !== id);

/** Fields of the stored work that the form doesn't know stay as they are. */
export async function saveCatalogEntry(workspace: Workspace): Promise<void> {
  const { entryId, draft, uploaded, opened, sent } = entryForm.of(workspace);
  // Checked before anything is sent or marked as sent, so a refused draft leaves the form as it
  // was.
  const problem = validateCatalogEntry(draft);
  if (problem) throw new PlainFailure(problem);
  // Older works say some things in another way.
  const before = opened && { ...opened, ...entryOf(workspace, draftOf(opened)) };
  const now = Date.now();
  // Later spreads win: the stored fields, then those of the draft, then id and times. A new work
  // sent at 1000 without an answer and again at 5000 keeps createdAt 1000 and gets updatedAt 5000.
  const work = {
    ...before,
    ...entryOf(workspace, draft),
    ...{ id: entryId, catalogItemId: entryId },
    createdAt: (before ?? sent)?.createdAt || now,
    updatedAt: now,
  };
  // Set before the request. If that fails, the form still holds what was sent, and the next
  // attempt can hand it over.
  entryForm.change(workspace, { sent: work });
  // The sent given here was read before the line above changed it: it is that of the previous
  // attempt, or null at the first.
  const stored = await saveCatalogWork(entryId, work, { opened: before, sent });
  catalog.change(workspace, (state) => ({
    catalog: [stored, ...withoutEntry(state.catalog, entryId)],
  }));
  // With A and B stored, C uploaded and B taken out, A and C are kept and B is given up. This
  // waits for the save, because the server keeps files that the stored work still shows.
  const kept = draft.media.map(({ storageKey }) => storageKey);
  const known = [...(opened ? mediaOf(opened) : []), ...uploaded];
  giveUpMedia(
    workspace,
    entryId,
    known.filter(({ storageKey }) => !kept.includes(storageKey)),
  );
  // Emptied directly: discardCatalogDraft would also give up the uploads that the work now shows.
  entryForm.change(workspace, emptyForm());
  tellWhoSees(workspace, stored);
}

/**
 * Goes by the visibility in the stored work, not by the one in the draft.
 */
function tellWhoSees(workspace: Workspace, { visibility }: BrovikCatalogItem): void {
  const message =
    visibility === 'client_visible'
      ? 'Clients see this work in your Catalog.'
      : 'Only you see this work. To show it to clients, record their consent and choose “Visible to clients” in its Catalog Settings.';
  workspaceAlert(workspace, 'success', 'Catalog Entry Saved', message);
}

/** Its media follow. */
export async function deleteCatalogEntry(
  workspace: Workspace,
  work: BrovikCatalogItem,
): Promise<void> {
  // An error still reaches the caller after the files are given up, and the work then stays in the
  // list.
  try {
    await deleteCatalogWork(work);
  } finally {
    // The server may have done it though it gave no answer. Otherwise it keeps them.
    giveUpMedia(workspace, work.id, mediaOf(work));
  }
  catalog.change(workspace, (state) => ({ catalog: withoutEntry(state.catalog, work.id) }));
}

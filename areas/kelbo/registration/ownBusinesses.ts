/*
 * Holds what is open in the screens for a person's own businesses, and saves what they edit there.
 * The opening and closing functions write to `ownBusinessPanels`, and the back step undoes one
 * layer of it at a time. The saving functions run through `desk.run`: they check the input, send
 * it, call back the screen and only then close their panel. If a step throws, the rest is skipped,
 * so the panel stays open with what was typed.
 */
import { PlainFailure } from '@/base/failure';
import { type KelboOwnedBusiness, saveOwnedBusiness } from '@/contract/kelbo/ownBusinesses';
import { randomUuid } from '@/platform/security/random';
import type { SentRequest } from '@/server/sendOnce';
import { KELBO_REGISTRATION_ENABLED, kelboRequest } from '../service/kelboService';
import { type BackStep, type Desk, select, visitState } from '../workspace/desk';
import type { KelboReviewState } from '../workspace/reviewState';
import { type ApplicationForm, submitApplication } from './application';
import { canPrepareKelboOwnerEdit } from './guards';

/**
 * The type `PanelTab` is derived from this list, so a new tab is added here alone.
 */
export const panelTabs = ['Details', 'Passport', 'Branches', 'Representatives'] as const;
export type PanelTab = (typeof panelTabs)[number];

export interface BusinessProfileEdit {
  id: string;
  legalName: string;
  tradingName: string;
  category: string;
  description: string;
}

export interface BranchEdit {
  id: string;
  name: string;
  address: string;
  country_code: string;
}

interface OwnBusinessState {
  /**
   * Back to "Details" whenever a business is opened or closed.
   */
  tab: PanelTab;
  /** What is being edited, as it was when that began. What is typed is kept apart, as drafts. */
  profile: BusinessProfileEdit | null;
  branch: BranchEdit | null;
  /** The business whose queues and routes are open. */
  workflowOf: string;
  /** The guided registration is open. */
  isRegistering: boolean;
  /** The short application, and its step. */
  isApplying: boolean;
  step: 1 | 2;
}

/**
 * Leaves out the registration and the application, so opening or closing a business doesn't touch
 * them.
 */
const nothingEdited = { tab: 'Details', profile: null, branch: null, workflowOf: '' } as const;

/** What is open in somebody's businesses. */
export const ownBusinessPanels = visitState<OwnBusinessState>(() => ({
  ...nothingEdited,
  isRegistering: false,
  isApplying: false,
  step: 1,
}));

/**
 * Suspended and revoked ones count as well: they were registered once and are no applications.
 */
const registeredStates: readonly KelboReviewState[] = ['approved', 'suspended', 'revoked'];

/** The others are still applications. */
export const isRegistered = (state: KelboReviewState): boolean => registeredStates.includes(state);
/**
 * Wider than registered: a pending or rejected application can be edited too.
 */
export const isEditable = (state: KelboReviewState): boolean =>
  state !== 'suspended' && state !== 'revoked';

/** Only what the person owns: nothing else reaches these screens. */
export const ownedBy = (
  userId: string,
  businesses: readonly KelboOwnedBusiness[],
): readonly KelboOwnedBusiness[] =>
  businesses.filter(({ owner_user_id }) => owner_user_id === userId);

export function openOwnBusiness(desk: Desk, { id }: KelboOwnedBusiness): void {
  // Cleared before the selection changes, so the next business doesn't show the panel of the one
  // before.
  ownBusinessPanels(desk).setState(nothingEdited);
  select(desk, { kind: 'own-business', data: { id } });
}

export function closeOwnBusiness(desk: Desk): void {
  ownBusinessPanels(desk).setState(nothingEdited);
  select(desk, null);
}

export function createBusiness(desk: Desk): void {
  // The switch decides between the guided registration and the short application. The short one
  // begins at its first step again, wherever it was left.
  const { setState } = ownBusinessPanels(desk);
  if (KELBO_REGISTRATION_ENABLED) setState({ isRegistering: true });
  else setState({ isApplying: true, step: 1 });
}

/** Closes what was opened last. */
export const goBackInOwnBusinesses: BackStep = (desk) => {
  const { getState, setState } = ownBusinessPanels(desk);
  const { branch, profile, isApplying, step } = getState();
  // The order matters, as several may be open: an edited branch closes before the profile, and
  // both before the application. From step 2 of the application, the first call leads to step 1,
  // the second closes it, and a third returns false, as nothing is left to close here.
  if (branch) setState({ branch: null });
  else if (profile) setState({ profile: null });
  else if (isApplying && step === 2) setState({ step: 1 });
  else if (isApplying) setState({ isApplying: false });
  else return false;
  return true;
};

/**
 * Checks the form only: two capital letters. "NG" passes, "ng" and "NGA" don't.
 */
const isCountryCode = (code: string): boolean => /^[A-Z]{2}$/.test(code);

export const saveProfile = (
  desk: Desk,
  business: KelboOwnedBusiness,
  profile: BusinessProfileEdit,
  onSaved: () => void,
) =>
  desk.run(async () => {
    if (!profile.legalName.trim() || !profile.category.trim()) {
      throw new PlainFailure('Enter the legal name and business category.');
    }
    // Comes before the request, so nothing is sent for a business of somebody else.
    requireOwner(desk, business);
    // The values as they were when editing began. They must be read before the panel is closed
    // below, which sets them to null.
    const opened = ownBusinessPanels(desk).getState().profile;
    // The rest may have been changed elsewhere since.
    const changed = (key: Exclude<keyof BusinessProfileEdit, 'id'>) => {
      const text = profile[key].trim();
      // Undefined stands for "not changed". With "Shop" at the start, "Shop " is trimmed and
      // counts as unchanged, while an emptied field gives "" and is sent as a change.
      return text === opened?.[key] ? undefined : text;
    };
    // The legal name goes along only while the verification level is pending. Afterwards an edit
    // of it isn't sent.
    await kelboRequest(saveOwnedBusiness, {
      businessId: profile.id,
      legal_name: business.verification_level === 'pending' ? changed('legalName') : undefined,
      trading_name: changed('tradingName'),
      category: changed('category'),
      description: changed('description'),
    });
    onSaved();
    ownBusinessPanels(desk).setState({ profile: null });
  }, 'Business profile updated.');

function requireOwner({ workspace }: Desk, business: KelboOwnedBusiness): void {
  // Compares with the user of the workspace, not with anything the form holds.
  if (!canPrepareKelboOwnerEdit(workspace.kelbo.userId, business)) {
    throw new PlainFailure('Only the business owner can make changes.');
  }
}

/**
 * The id is made when editing begins, not when saving, so a second try after a failure sends the
 * same branch id. The country starts as that of the business.
 */
export const newBranch = ({ country_code }: KelboOwnedBusiness): BranchEdit => ({
  id: randomUuid(),
  name: '',
  address: '',
  country_code,
});

export const saveBranch = (
  desk: Desk,
  { id: businessId }: KelboOwnedBusiness,
  branch: BranchEdit,
  onSaved: () => void,
) =>
  desk.run(async () => {
    if (!branch.name.trim() || !branch.address.trim() || !isCountryCode(branch.country_code)) {
      throw new PlainFailure('Enter a branch name, address and two-letter country code.');
    }
    await kelboRequest(saveOwnedBusiness, { businessId, branch });
    onSaved();
    ownBusinessPanels(desk).setState({ branch: null });
  }, 'Branch saved.');

const incomplete = 'Enter the legal name, business category and two-letter country code.';

/**
 * Asked twice: before step 2 and again before sending, as the form may have changed in between.
 */
const isIdentified = ({ legalName, category, country }: ApplicationForm): boolean =>
  legalName.trim() !== '' && category.trim() !== '' && isCountryCode(country);

export function continueApplication(desk: Desk, application: ApplicationForm): void {
  const isReady = isIdentified(application);
  // An empty text clears the message of an earlier try.
  desk.tell(isReady ? '' : incomplete);
  if (isReady) ownBusinessPanels(desk).setState({ step: 2 });
}

export const sendApplication = (
  desk: Desk,
  application: ApplicationForm,
  keep: (sent: SentRequest) => void,
  onSent: () => void,
) =>
  desk.run(async () => {
    if (!isIdentified(application)) throw new PlainFailure(incomplete);
    // `keep` is handed on, so the caller can hold on to the sent request together with the form.
    await submitApplication(
      desk.workspace.kelbo.userId,
      application,
      keep,
      'Complete Human Verification or obtain an active Ridaviv Ozozaz PoP before submitting.',
    );
    // Runs only after the application has arrived, so the caller may give up what was typed.
    onSent();
    ownBusinessPanels(desk).setState({ isApplying: false, step: 1 });
  }, 'Business application submitted for Ridaviv Ozozaz review.');

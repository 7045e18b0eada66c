import { createStore } from 'zustand/vanilla';

import { failureOf } from '@/base/failure';
import type { RegistrationDraft, StoredRegistration } from '@/contract/kelbo/registration';
import { ServerRefusal } from '@/server/requestErrors';

/** In milliseconds, after the last change. */
const pauseBeforeSaving = 1200;

export const registrationFailure = 'Unable to complete the request.';

interface SaverState {
  draft: RegistrationDraft | null;
  hasChanges: boolean;
  isSaving: boolean;
  /** The last save has failed, and none has worked since. */
  hasFailed: boolean;
  status: string;
  problem: string;
}

interface DraftService {
  save: (draft: RegistrationDraft) => Promise<StoredRegistration>;
  list: () => Promise<RegistrationDraft[]>;
}

const isSameForm = (one: StoredRegistration, other: StoredRegistration): boolean => {
  const [first, second] = [one.form_data, other.form_data];
  const keys = Object.keys(first);
  return (
    one.current_section === other.current_section &&
    keys.length === Object.keys(second).length &&
    keys.every((key) => JSON.stringify(first[key]) === JSON.stringify(second[key]))
  );
};

/** Holds the open registration, and saves it by itself: one request at a time, each with all changes. */
export class DraftSaver {
  readonly store = createStore<SaverState>(() => ({
    draft: null,
    hasChanges: false,
    isSaving: false,
    hasFailed: false,
    status: '',
    problem: '',
  }));
  private changes = 0;
  private running: Promise<boolean> | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Saves whose answer was lost. The server may have stored one of them. */
  private unanswered: RegistrationDraft[] = [];

  constructor(private readonly service: DraftService) {}

  /** Shows a stored registration, or none. */
  open(draft: RegistrationDraft | null): void {
    clearTimeout(this.timer);
    this.changes += 1;
    this.unanswered = [];
    const status = draft ? 'Saved securely' : '';
    this.store.setState({ draft, status, hasChanges: false, hasFailed: false, problem: '' });
  }

  /** Takes over what only the server changes. */
  update(fields: Partial<Pick<RegistrationDraft, 'evidence' | 'review'>>, status?: string): void {
    this.store.setState(({ draft, status: before }) => ({
      draft: draft && { ...draft, ...fields },
      status: status ?? before,
    }));
  }

  tell = (problem: string) => this.store.setState({ problem });

  change(edit: Partial<Pick<RegistrationDraft, 'form_data' | 'current_section'>>): void {
    const { draft } = this.store.getState();
    if (!draft) return;
    this.changes += 1;
    this.store.setState({
      draft: { ...draft, ...edit, form_data: { ...draft.form_data, ...edit.form_data } },
      hasChanges: true,
      status: 'Unsaved changes',
    });
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.flush(), pauseBeforeSaving);
  }

  /** Returns whether the registration, as it was when this was asked, is stored. */
  async flush(): Promise<boolean> {
    if (this.running) {
      if (!(await this.running)) return false;
      return this.store.getState().hasChanges ? this.flush() : true;
    }
    const { draft, hasChanges } = this.store.getState();
    if (!draft || (!hasChanges && draft.revision > 0)) return true;
    clearTimeout(this.timer);
    this.running = this.send(draft).finally(() => {
      this.running = null;
    });
    return this.running;
  }

  /** Nothing is saved by itself any more. */
  close(): void {
    this.open(null);
  }

  private async send(draft: RegistrationDraft): Promise<boolean> {
    const changesBefore = this.changes;
    const isOpen = () => this.store.getState().draft?.id === draft.id;
    this.store.setState({ isSaving: true, problem: '' });
    try {
      const { revision, created_at, updated_at } = await this.saveOrRecover(draft);
      const { draft: now } = this.store.getState();
      if (!now || !isOpen()) return false;
      const hasChanges = this.changes !== changesBefore;
      this.store.setState({
        draft: { ...now, revision, created_at, updated_at },
        hasChanges,
        hasFailed: false,
        status: hasChanges ? 'Unsaved changes' : 'Saved securely',
      });
      return true;
    } catch (error) {
      if (isOpen()) {
        const { message } = failureOf(error, registrationFailure);
        this.store.setState({ problem: message, hasFailed: true, status: 'Not saved — retry' });
      }
      return false;
    } finally {
      // eslint-disable-next-line no-restricted-syntax -- It saves by itself, while people type.
      this.store.setState({ isSaving: false });
    }
  }

  /** After a lost answer, the server refuses the next save as outdated, though it has only our own. */
  private async saveOrRecover(draft: RegistrationDraft): Promise<StoredRegistration> {
    let saved: StoredRegistration;
    try {
      saved = await this.service.save(draft);
    } catch (error) {
      if (!(error instanceof ServerRefusal) || error.status >= 500) {
        this.unanswered.push(draft);
        throw error;
      }
      if (this.unanswered.length === 0) throw error;
      const stored = (await this.service.list()).find(({ id }) => id === draft.id);
      if (!stored || !this.unanswered.some((lost) => isSameForm(lost, stored))) throw error;
      saved = await this.service.save({ ...draft, revision: stored.revision });
    }
    this.unanswered = [];
    return saved;
  }
}

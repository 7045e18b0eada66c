import type { BrovikClient } from '../../records/people/clients';
import { frame } from '../../workspace/frame';
import { slice } from '../../workspace/slices';
import type { Workspace } from '../../workspace/workspace.types';
import { worksheet } from '../measurements/worksheet';
import { findClient, saveClient } from './clientBook';
import { phoneDigits, phoneParts, selectedPhoneCountry } from './phoneCountry';

interface ClientDraft {
  name: string;
  phone: string;
  phoneCountry: string;
  photo: string;
  type: 'Client' | 'Colleague';
  gender: string;
  isVip: boolean;
}

interface ClientForm {
  isOpen: boolean;
  /** Null: a new client is entered. */
  editingClientId: string | null;
  draft: ClientDraft;
  /** The client whose measurements the form shows. */
  measuredClientId: string;
}

const emptyDraft: ClientDraft = {
  name: '',
  phone: '',
  phoneCountry: 'NG',
  photo: '',
  type: 'Client',
  gender: '',
  isVip: false,
};

/** Closing keeps what was typed, saving doesn't. */
export const clientForm = slice<ClientForm>('clientForm', () => ({
  isOpen: false,
  editingClientId: null,
  draft: emptyDraft,
  measuredClientId: '',
}));

export const changeClientDraft = (workspace: Workspace, changes: Partial<ClientDraft>): void =>
  clientForm.change(workspace, ({ draft }) => ({ draft: { ...draft, ...changes } }));

/** A form that was left with another client's values starts anew. */
export const openNewClient = (workspace: Workspace): void =>
  clientForm.change(workspace, ({ editingClientId, draft }) => ({
    isOpen: true,
    editingClientId: null,
    draft: editingClientId === null ? draft : emptyDraft,
  }));

export function editClient(workspace: Workspace, client: BrovikClient): void {
  const { key, local } = phoneParts(client.phone, client.phoneCountryCode);
  clientForm.change(workspace, {
    isOpen: true,
    editingClientId: client.id,
    measuredClientId: '',
    draft: {
      name: client.fullName,
      phone: local,
      phoneCountry: key,
      photo: client.image,
      type: client.kind === 'colleague' ? 'Colleague' : 'Client',
      gender: client.gender,
      isVip: client.isVip,
    },
  });
  frame.change(workspace, { clientDetail: null, activeTab: 'clients' });
}

export const closeClientForm = (workspace: Workspace): void =>
  clientForm.change(workspace, { isOpen: false });

/** Opens the sheet with the client's own values. */
export function openClientMeasurementEditor(workspace: Workspace, { id }: BrovikClient): void {
  worksheet.change(workspace, { measurementClientId: id });
  clientForm.change(workspace, { isOpen: true, measuredClientId: id });
  frame.change(workspace, { clientDetail: null, activeTab: 'clients' });
}

export const closeMeasurementPane = (workspace: Workspace): void =>
  clientForm.change(workspace, {
    isOpen: false,
    measuredClientId: '',
    editingClientId: null,
    draft: emptyDraft,
  });

/** Rejects if the server refuses the client. A new one is measured next. */
export async function saveClientProfile(workspace: Workspace): Promise<void> {
  const { draft, editingClientId } = clientForm.of(workspace);
  const name = draft.name.trim();
  if (!name) throw new Error('Enter the name of the client.');
  const { dial } = selectedPhoneCountry(draft.phoneCountry);
  const local = phoneDigits(draft.phone);
  const id = editingClientId ?? String(Date.now());
  const { photo, type, gender, isVip, phoneCountry } = draft;
  const phone = local && dial + local;
  const fields = { name, phone, photo, type, gender, isVip, phoneCountryCode: phoneCountry };
  const stored = editingClientId ? findClient(workspace, id) : undefined;
  if (editingClientId && !stored) throw new Error('This client is not in your book any more.');
  const changes = Object.entries(fields).filter(([field, value]) => value !== stored?.[field]);
  await saveClient(workspace, id, Object.fromEntries(changes));
  worksheet.change(workspace, { measurementClientId: id });
  clientForm.change(workspace, {
    isOpen: !editingClientId,
    editingClientId: null,
    draft: emptyDraft,
    measuredClientId: editingClientId ? '' : id,
  });
  if (editingClientId) frame.change(workspace, { activeTab: 'measurements' });
}

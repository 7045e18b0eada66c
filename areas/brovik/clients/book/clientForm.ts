import { fieldsOf } from '@/base/fields';
import type { BrovikClient } from '../../records/people/clients';
import { askToDiscard } from '../../workspace/alerts';
import { frame, openTab } from '../../workspace/frame';
import { slice } from '../../workspace/slices';
import type { Workspace } from '../../workspace/workspace.types';
import { worksheet } from '../measurements/worksheet';
import { clientBook, findClient, saveClient } from './clientBook';
import { phoneParts, selectedPhoneCountry } from './phoneCountry';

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
  /** What was typed and isn't saved yet, by the client's id; "" for a new one. */
  drafts: Readonly<Record<string, Partial<ClientDraft>>>;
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
export const clientForm = slice<ClientForm>(
  'clientForm',
  () => ({ isOpen: false, editingClientId: null, drafts: {}, measuredClientId: '' }),
  ['isOpen', 'editingClientId', 'drafts', 'measuredClientId'],
);

export const changeClientDraft = (workspace: Workspace, changes: Partial<ClientDraft>): void =>
  clientForm.change(workspace, ({ editingClientId, drafts }) => {
    const id = editingClientId ?? '';
    return { drafts: { ...drafts, [id]: { ...drafts[id], ...changes } } };
  });

/** What the fields show: the values of the client, if there is one, and over them what was typed. */
export function draftOf(
  { drafts, editingClientId }: ClientForm,
  clients: readonly BrovikClient[],
): ClientDraft {
  const typed = drafts[editingClientId ?? ''];
  const client = clients.find(({ id }) => id === editingClientId);
  if (!client) return { ...emptyDraft, ...typed };
  const { key, local } = phoneParts(client.phone, client.phoneCountryCode);
  return {
    name: client.fullName,
    phone: local,
    phoneCountry: key,
    photo: client.image,
    type: client.kind === 'colleague' ? 'Colleague' : 'Client',
    gender: client.gender,
    isVip: client.isVip,
    ...typed,
  };
}

/** Shows the stored values again, or an empty form. */
export const dropClientDraft = (workspace: Workspace): void =>
  clientForm.change(workspace, ({ editingClientId, drafts }) => {
    const { [editingClientId ?? '']: _dropped, ...others } = drafts;
    return { drafts: others };
  });

export const openNewClient = (workspace: Workspace): void =>
  clientForm.change(workspace, { isOpen: true, editingClientId: null });

/** For a name or a number that the book doesn't have. */
export function addFoundNobody(workspace: Workspace, typed: string): void {
  const text = typed.trim();
  const fields = /^[\d\s()+-]+$/.test(text) ? { phone: text } : { name: text };
  const open = () => {
    clientForm.change(workspace, ({ drafts }) => ({ drafts: { ...drafts, '': fields } }));
    openNewClient(workspace);
  };
  const { '': unfinished } = clientForm.of(workspace).drafts;
  if (!unfinished) return open();
  const name = unfinished.name || 'a new client';
  askToDiscard(workspace, `You have begun to enter ${name}, and not saved it yet.`, open);
}

/** The list from its top, where clients are added. */
export function showAllClients(workspace: Workspace): void {
  clientBook.change(workspace, { search: '', filter: 'All' });
  clientForm.change(workspace, { isOpen: false });
  openTab(workspace, 'clients');
}

export function editClient(workspace: Workspace, { id }: BrovikClient): void {
  clientForm.change(workspace, { isOpen: true, editingClientId: id, measuredClientId: '' });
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
  });

/** Rejects if the server refuses the client. A new one is measured next; a colleague can be made a partner. */
export async function saveClientProfile(workspace: Workspace): Promise<void> {
  const { editingClientId } = clientForm.of(workspace);
  const draft = draftOf(clientForm.of(workspace), clientBook.of(workspace).clients);
  const name = draft.name.trim();
  if (!name) throw new Error('Enter the name of the client.');
  // Keyboards fill in whole numbers.
  const { key: phoneCountryCode, local } = phoneParts(draft.phone, draft.phoneCountry);
  const { dial } = selectedPhoneCountry(phoneCountryCode);
  const id = editingClientId ?? String(Date.now());
  const { photo, type, gender, isVip } = draft;
  const phone = local && dial + local;
  const fields = { name, phone, photo, type, gender, isVip, phoneCountryCode };
  const stored = editingClientId ? findClient(workspace, id) : undefined;
  if (editingClientId && !stored) throw new Error('This client is not in your book any more.');
  const before = fieldsOf(stored && { ...stored, name: stored.fullName, photo: stored.image });
  const changes = Object.entries(fields).filter(([field, value]) => value !== before[field]);
  await saveClient(workspace, id, Object.fromEntries(changes));
  worksheet.change(workspace, { measurementClientId: id });
  dropClientDraft(workspace);
  if (type === 'Colleague') {
    closeMeasurementPane(workspace);
    frame.change(workspace, { clientDetail: id });
    return;
  }
  clientForm.change(workspace, {
    isOpen: !editingClientId,
    editingClientId: null,
    measuredClientId: editingClientId ? '' : id,
  });
  if (editingClientId) frame.change(workspace, { activeTab: 'measurements' });
}

/*
 * Holds what businesses have billed to a client and the receipts for it, and leads the client to
 * the right record. Four lists are loaded together, and loaded again whenever the person returns
 * to the app. Opening a record puts its identifier into the frame, from which `firstReading` sees
 * that an invoice is being read for the first time. On the way back from the wallet,
 * `walletReturn` stores the context that was kept, and `openReturned` holds on to it until a
 * loaded list has the matching record.
 */
import type { WalletReceipt } from '@/areas/wallet/receipts';
import { firstText, isFields } from '@/base/fields';
import { keptInbox } from '@/navigation/inbox';
import { onReturnToForeground } from '@/platform/app/appState';
import {
  type BrovikOfficialInvoice,
  type BrovikProformaInvoice,
  listClientOfficialInvoices,
  listClientProformaInvoices,
  viewProformaInvoice,
} from '../records/money/invoices';
import {
  type BrovikClientPaymentRequest,
  listClientCofraRequests,
} from '../records/money/paymentRequests';
import { listClientReceipts } from '../records/money/receipts';
import { workspaceAlert } from '../workspace/alerts';
import { frame, isClient } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace, WorkspaceJob } from '../workspace/workspace.types';

export type ClientCenterSection = 'proforma' | 'cofra' | 'invoices' | 'receipts';

/** Where the person was before the wallet, and is to be again. */
interface BrovikHandoffContext {
  /**
   * "pi" leads back to a proforma invoice, and any other value to a payment request.
   */
  originScreen: string;
  piId: string;
  piNo: string;
  requestId: string;
  receivableReference: string;
}

interface ClientCenter {
  clientCenterSection: ClientCenterSection;
  clientProformas: BrovikProformaInvoice[];
  clientCofraRequests: BrovikClientPaymentRequest[];
  clientOfficialInvoices: BrovikOfficialInvoice[];
  clientReceipts: WalletReceipt[];
  /** Until its record is in the lists. */
  returnContext: BrovikHandoffContext | null;
  /** Rises with each return to the workspace, which loads everything again. */
  visits: number;
}

/** All that businesses have issued to a client about money. */
export const clientCenter = slice<ClientCenter>('clientCenter', () => ({
  clientCenterSection: 'proforma',
  clientProformas: [],
  clientCofraRequests: [],
  clientOfficialInvoices: [],
  clientReceipts: [],
  returnContext: null,
  visits: 0,
}));

/** There is something to pay. Of a cancelled one, there isn't. */
export const isPayable = (bill: BrovikProformaInvoice | BrovikClientPaymentRequest): boolean =>
  bill.balance > 0;

/**
 * If one of the four fails, none is taken, so the lists in the slice come from the same load. The
 * result has the slice's own field names and can be stored as it is.
 */
async function loadAll({ me }: Workspace) {
  const [clientProformas, clientCofraRequests, clientOfficialInvoices, clientReceipts] =
    await Promise.all([
      listClientProformaInvoices(me, 50),
      listClientCofraRequests(me, 100),
      listClientOfficialInvoices(me, 50),
      listClientReceipts(me, 50),
    ]);
  return { clientProformas, clientCofraRequests, clientOfficialInvoices, clientReceipts };
}

export const clientCenterLoader = loader({
  what: 'client invoices',
  // False for a business, which has no use for these lists. Otherwise a higher `visits` is what
  // makes them load again.
  inputs: (workspace) => isClient(workspace) && [clientCenter.of(workspace).visits],
  load: loadAll,
  take: (workspace, loaded) => clientCenter.change(workspace, loaded),
  failure: 'Your invoices could not be loaded.',
  watch: ({ me }) => ({
    brovik_invoices: `client_uid=eq.${me}`,
    cofra_requests: `client_uid=eq.${me}`,
  }),
});

/**
 * Only one detail is open at a time, so the other is cleared. The frame gets the identifier and
 * not the record, which is looked up in the lists as they are then.
 */
export const openProforma = (workspace: Workspace, { id }: BrovikProformaInvoice): void =>
  frame.change(workspace, { clientCofraRequestDetail: null, clientProformaDetail: id });

export function openRequest(workspace: Workspace, { id }: BrovikClientPaymentRequest): void {
  clientCenter.change(workspace, { clientCenterSection: 'cofra' });
  frame.change(workspace, { clientProformaDetail: null, clientCofraRequestDetail: id });
}

/** The invoice that the client reads for the first time, with its charges or with what there is to pay. */
function newlyRead(workspace: Workspace): string | undefined {
  const { clientProformaDetail, clientCofraRequestDetail } = frame.of(workspace);
  const { clientProformas, clientCofraRequests } = clientCenter.of(workspace);
  const request = clientCofraRequests.find(({ id }) => id === clientCofraRequestDetail);
  // An open invoice comes first. Otherwise the invoice behind the open request counts: a request
  // with the `piId` "P7" gives "P7" as long as that invoice has no `viewedAt`, and undefined
  // afterwards.
  const read = clientProformaDetail ?? request?.piId;
  return clientProformas.find(({ id, viewedAt }) => id === read && !viewedAt)?.id;
}

/** Lets the business know. */
export const firstReading: WorkspaceJob = {
  inputs(workspace) {
    const id = newlyRead(workspace);
    return id !== undefined && [id];
  },
  start(workspace) {
    // `inputs` has found an identifier already, so the empty string only satisfies the type. A
    // failure is logged and doesn't disturb the reading.
    viewProformaInvoice(newlyRead(workspace) ?? '').catch((error) =>
      console.warn('[Brovik] first reading not noted', error),
    );
  },
};

/**
 * The check for an empty identifier keeps an invoice without one from matching a request that has
 * no invoice.
 */
const requestFor = (workspace: Workspace, { id }: BrovikProformaInvoice) =>
  clientCenter.of(workspace).clientCofraRequests.find(({ piId }) => id !== '' && piId === id);

/** The request may have been made after the last load. */
export async function openProformaPaymentRequest(
  workspace: Workspace,
  invoice: BrovikProformaInvoice,
): Promise<void> {
  // Loads only if the request isn't known yet. If that fails, the error goes to the caller and the
  // lists stay as they are.
  if (!requestFor(workspace, invoice)) {
    const loaded = await loadAll(workspace);
    // While loading, the person may have closed the workspace or gone over to their business. Then
    // nothing may be changed or opened.
    if (!workspace.isOpen() || !isClient(workspace)) return;
    clientCenter.change(workspace, loaded);
  }
  const request = requestFor(workspace, invoice);
  if (request) return openRequest(workspace, request);
  workspaceAlert(
    workspace,
    'warning',
    'Cofra Request Unavailable',
    'This PI has no linked Cofra payment request.',
  );
}

/** The wallet's reference for a payment request. Null, with words, if it can't be paid yet. */
export function referenceToPay(
  workspace: Workspace,
  { cofraReference }: BrovikClientPaymentRequest,
): string | null {
  if (cofraReference) return cofraReference;
  workspaceAlert(
    workspace,
    'warning',
    'Cofra',
    'This payment request has no Cofra receivable reference yet. Ask the tailor to resend the Proforma Invoice.',
  );
  return null;
}

/**
 * Gives null for text that isn't JSON and for a context that another module has left, so neither
 * moves the person anywhere.
 */
function readContext(text: string): BrovikHandoffContext | null {
  let context: unknown;
  try {
    context = JSON.parse(text);
  } catch {
    return null;
  }
  if (!isFields(context) || context.sourceModule !== 'brovik_manager') return null;
  return {
    originScreen: firstText(context, 'originScreen'),
    piId: firstText(context, 'piId'),
    piNo: firstText(context, 'piNo'),
    requestId: firstText(context, 'requestId'),
    receivableReference: firstText(context, 'receivableReference'),
  };
}

async function takeReturn(workspace: Workspace): Promise<void> {
  const text = await keptInbox.take('pendingBrovikManagerReturnContext');
  const returnContext = text ? readContext(text) : null;
  // Checked after the wait, since the workspace may have been closed in the meantime.
  if (!returnContext || !workspace.isOpen()) return;
  const clientCenterSection = returnContext.originScreen === 'pi' ? 'proforma' : 'cofra';
  // Shows the client's invoices at once. The record itself follows when `openReturned` finds it.
  frame.change(workspace, { workspaceMode: 'individual', activeTab: 'clientInvoices' });
  clientCenter.change(workspace, { returnContext, clientCenterSection });
}

/** Comes back from the wallet to the invoice that was paid there. */
export const walletReturn: WorkspaceJob = {
  // An empty list lets the job run, unlike false, and has nothing in it that could change and
  // start it again.
  inputs: () => [],
  start(workspace) {
    const look = () =>
      takeReturn(workspace).catch((error) =>
        console.warn('[BrovikManagerNative] return context not read', error),
      );
    // Looks right away, too, because the workspace may be opened only after the return from the
    // wallet.
    void look();
    return onReturnToForeground(() => {
      // Rises even if no context was kept, as something may have been paid or issued while the app
      // was in the background.
      clientCenter.change(workspace, ({ visits }) => ({ visits: visits + 1 }));
      void look();
    });
  },
};

/** Waits until the lists have the record. An empty identifier matches nothing. */
export const openReturned: WorkspaceJob = {
  // Both lists are among the inputs, so each load gives another chance to find the record.
  inputs(workspace) {
    const { returnContext, clientProformas, clientCofraRequests } = clientCenter.of(workspace);
    return (
      returnContext !== null &&
      isClient(workspace) && [returnContext, clientProformas, clientCofraRequests]
    );
  },
  start(workspace) {
    const { returnContext, clientProformas, clientCofraRequests } = clientCenter.of(workspace);
    if (!returnContext) return;
    const { originScreen, piId, piNo, requestId, receivableReference } = returnContext;
    // Two empty identifiers say nothing about each other. Without the check, a context without a
    // `piId` would open the first request that has none either.
    const isOne = (one: unknown, other: string) => other !== '' && one === other;
    // The origin decides which list is searched, so at most one of `invoice` and `request` is
    // found.
    const invoice =
      originScreen === 'pi' &&
      clientProformas.find((each) => isOne(each.id, piId) || isOne(each.piNo, piNo));
    const request =
      originScreen !== 'pi' &&
      clientCofraRequests.find(
        (each) =>
          isOne(each.id, requestId) ||
          isOne(each.piId, piId) ||
          isOne(each.cofraReference, receivableReference),
      );
    // The context stays, and the next change of the lists tries again.
    if (!invoice && !request) return;
    // Cleared before opening, so that a later load doesn't take the person back to this record
    // once they have moved on.
    clientCenter.change(workspace, { returnContext: null });
    if (invoice) openProforma(workspace, invoice);
    if (request) openRequest(workspace, request);
  },
};

/*
 * Gathers the money features into one WorkspaceRoom: the state slices, the jobs that load and
 * combine them, and the ways to reach a single invoice. The jobs fill the slices; applyPayments
 * works on what paymentsLoader has brought. Invoices themselves come from the proformas slice of
 * the orders area, and pages open by putting an invoice's id into the frame.
 */
import { timeOf } from '@/base/fields';
import { proformas } from '../orders/proformas';
import { frame } from '../workspace/frame';
import { openOnceListed } from '../workspace/pendingTargets';
import type { ClientRecordSource, WorkspaceRoom } from '../workspace/workspace.types';
import {
  clientCenter,
  clientCenterLoader,
  firstReading,
  openReturned,
  walletReturn,
} from './clientCenter';
import { documents, documentsLoader } from './documents';
import { funds, fundsLoader } from './funds';
import { applyPayments, payments, paymentsLoader } from './payments';
import { proformaSending } from './sendProforma';
import { outstandingOf } from './states';

/** The invoices, for the pages of their clients. */
const clientRecords: ClientRecordSource = (workspace) =>
  proformas.of(workspace).businessProformas.map((invoice) => ({
    id: invoice.id,
    type: 'Invoice',
    clientId: invoice.clientId,
    clientName: invoice.clientName,
    title: invoice.piNo,
    subtitle: invoice.orderSerialNo,
    at: timeOf(invoice.createdAt ?? invoice.updatedAt) || 0,
    balance: outstandingOf(invoice),
    // Keeps just the id, so the page looks the invoice up when it opens.
    open: () => frame.change(workspace, { proformaPreview: invoice.id }),
  }));

export const money: WorkspaceRoom = {
  slices: [documents, payments, funds, clientCenter, proformaSending],
  jobs: [
    documentsLoader,
    paymentsLoader,
    applyPayments,
    fundsLoader,
    clientCenterLoader,
    firstReading,
    walletReturn,
    openReturned,
  ],
  clientRecords,
  targets: {
    // A target can arrive before the invoices have loaded, so the search is passed as a function
    // that can be repeated.
    business_invoice: (workspace, id) =>
      openOnceListed(
        workspace,
        () => proformas.of(workspace).businessProformas.find((invoice) => invoice.id === id),
        () => frame.change(workspace, { proformaPreview: id }),
      ),
    individual_client_proforma(workspace, id) {
      // The section is set at once, so the client is in the right list while the invoice is still
      // awaited.
      clientCenter.change(workspace, { clientCenterSection: 'proforma' });
      openOnceListed(
        workspace,
        () => clientCenter.of(workspace).clientProformas.find((invoice) => invoice.id === id),
        () => frame.change(workspace, { clientProformaDetail: id }),
      );
    },
  },
};

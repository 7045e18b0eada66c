/*
 * Registers the money screens and order sections with the workspace, grouped by who sees them and
 * where they appear.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { BusinessOfficialInvoiceDetail, BusinessReceiptDetail } from './BusinessDocumentDetails';
import { ClientCofraRequestDetail, ClientProformaDetail } from './ClientDetails';
import { ClientInvoiceCenterScreen } from './ClientInvoiceCenterScreen';
import { FundsScreen } from './FundsScreen';
import { InvoicesScreen } from './InvoicesScreen';
import { OrderFunds } from './OrderFunds';
import { OrderInvoice } from './OrderInvoice';
import { OrderPayment } from './PaymentLink';
import { ProformaPreviewScreen } from './ProformaPreviewScreen';

/**
 * The keys under details are the names the frame uses: OrderInvoice sets proformaPreview to an id
 * to open that screen, and null closes it. A renamed key has to change in those calls too.
 * OrderInvoice is listed before OrderFunds in the same place.
 */
export const moneyScreens: RoomScreens = {
  business: { invoices: InvoicesScreen, funds: FundsScreen },
  individual: { clientInvoices: ClientInvoiceCenterScreen },
  details: {
    proformaPreview: ProformaPreviewScreen,
    businessOfficialInvoiceDetail: BusinessOfficialInvoiceDetail,
    businessReceiptDetail: BusinessReceiptDetail,
    clientProformaDetail: ClientProformaDetail,
    clientCofraRequestDetail: ClientCofraRequestDetail,
  },
  clientOrderSections: [OrderPayment],
  orderSections: [
    { place: 'funds', Section: OrderInvoice },
    { place: 'funds', Section: OrderFunds },
  ],
};

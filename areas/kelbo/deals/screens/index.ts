/*
 * Gathers the quotation, bargain and agreement screens in one object, so that the workspace can
 * take them together.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { Agreements, SelectedAgreement } from './Agreements';
import { Bargains, SelectedBargain } from './Bargains';
import { QuotationPanel } from './QuotationPanel';

export const dealsScreens: RoomScreens = {
  caseSections: [QuotationPanel],
  capacityPages: { 'cr Bargains': Bargains, 'cr Agreements': Agreements },
  selections: { bargain: SelectedBargain, agreement: SelectedAgreement },
};

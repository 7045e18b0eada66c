import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { Bargains, SelectedBargain } from './Bargains';
import { QuotationPanel } from './QuotationPanel';

export const dealsScreens: RoomScreens = {
  caseSections: [QuotationPanel],
  capacityPages: { 'cr Bargains': Bargains },
  selections: { bargain: SelectedBargain },
};

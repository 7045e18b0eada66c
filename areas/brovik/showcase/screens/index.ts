/*
 * Registers the showcase's screens, order section and openers with the workspace. Business
 * workspaces get the catalog and the market, individual ones the market alone.
 */
import { isMarketPurchase } from '../../requests/terms';
import { workspaceAlert } from '../../workspace/alerts';
import { frame } from '../../workspace/frame';
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { openPurchase } from '../purchases/agreements';
import { tailorWorks } from '../tailorCatalog';
import { CatalogScreen } from './CatalogScreen';
import { MarketScreen } from './market/MarketScreen';
import { OrderSale } from './market/purchases/OrderSale';
import { TailorCatalogScreen } from './TailorCatalogScreen';

export const showcaseScreens: RoomScreens = {
  business: { catalog: CatalogScreen, marketplace: MarketScreen },
  individual: { marketplace: MarketScreen },
  details: { tailorCatalog: TailorCatalogScreen },
  orderSections: [{ place: 'sale', isShown: isMarketPurchase, Section: OrderSale }],
  openPurchase,
  // Needs the tailor's `businessUid`; without it an alert appears and the current page stays.
  openTailorCatalog(workspace, tailor) {
    if (tailor.businessUid) {
      // Resets the works before the frame names the new tailor, so the catalog screen does not
      // open on those of the tailor seen before.
      tailorWorks.change(workspace, tailorWorks.initial());
      frame.change(workspace, { tailorCatalog: tailor });
      return;
    }
    workspaceAlert(
      workspace,
      'info',
      'Catalog',
      'This tailor record does not contain the business identity required to open its Catalog.',
    );
  },
};

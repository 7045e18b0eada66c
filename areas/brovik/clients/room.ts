/*
 * Assembles one object that describes a part of the workspace: the state slices it owns, the jobs
 * to be run for them, the kinds listed as unsent, and handlers for named targets. Building the
 * object does no work of its own. Control enters later through a target handler, which gets the
 * workspace and in some cases an id, then changes a slice or passes on to another function.
 */
import { frame } from '../workspace/frame';
import { openOnceListed } from '../workspace/pendingTargets';
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { clientBook, clientBookLoader, clientKind } from './book/clientBook';
import { clientForm } from './book/clientForm';
import { linkedBusinesses, linkedBusinessesLoader } from './book/colleagues';
import { followPortraits } from './book/portraits';
import { businessHandshakes, pendingHandshakesLoader } from './handshakes/businessHandshakes';
import { findTailor, loadShopId } from './handshakes/findTailor';
import { cardSending } from './handshakes/sendCard';
import { tailors, tailorsLoader } from './handshakes/tailors';
import {
  ownMeasurements,
  ownMeasurementsLoader,
  ownMeasurementsSync,
} from './measurements/ownMeasurements';
import { measurementSetup, measurementSetupLoader, setupKind } from './measurements/setup';
import { worksheet } from './measurements/worksheet';

export const clients: WorkspaceRoom = {
  slices: [
    clientBook,
    clientForm,
    linkedBusinesses,
    businessHandshakes,
    tailors,
    findTailor,
    cardSending,
    measurementSetup,
    worksheet,
    ownMeasurements,
  ],
  jobs: [
    clientBookLoader,
    linkedBusinessesLoader,
    pendingHandshakesLoader,
    followPortraits,
    tailorsLoader,
    measurementSetupLoader,
    ownMeasurementsLoader,
    ownMeasurementsSync,
  ],
  unsent: [clientKind, setupKind],
  targets: {
    // This target and the two others that change findTailor differ only in the section they
    // choose, so the values must match what that slice accepts.
    individual_received_cards: (workspace) =>
      findTailor.change(workspace, { findTailorSection: 'businessCard' }),
    individual_handshakes: (workspace) =>
      findTailor.change(workspace, { findTailorSection: 'handshake' }),
    business_pending_handshakes: (workspace, shownHandshakeId) =>
      businessHandshakes.change(workspace, { shownHandshakeId }),
    // By their account: a notice doesn't know the book.
    business_clients_colleagues(workspace, clientUid) {
      // The detail view is opened by the book entry's own id, so the account is translated first.
      // The lookup is passed as a function, so the book is read whenever openOnceListed calls it.
      openOnceListed(
        workspace,
        () => clientBook.of(workspace).clients.find((each) => each.clientUid === clientUid),
        ({ id }) => frame.change(workspace, { clientDetail: id }),
      );
    },
    individual_following: (workspace) =>
      findTailor.change(workspace, { findTailorSection: 'following' }),
    shop_id: loadShopId,
  },
};

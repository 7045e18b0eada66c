/*
 * Registers the screens of the two network rooms, so that a page is looked up by name instead of
 * imported where it is shown. A page is keyed by its room, "bn" or "cr", then a space and its
 * section. A selection is keyed by its kind.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { openNotified } from '../notified';
import { Alerts } from './Alerts';
import { BusinessProfile } from './BusinessProfile';
import { KelboCaseHandover } from './CaseHandover';
import { ClientsHome } from './ClientsHome';
import { Conversation } from './Conversation';
import { Discover } from './Discover';
import { Enquiries } from './Enquiries';
import { EnquiryForm } from './EnquiryForm';
import { KelboNetworkHome } from './NetworkHome';
import { Opportunities } from './Opportunities';
import { Networks, Relations } from './Relationships';
import { Finance, Marketplace } from './Statements';
import { WorkRecords } from './WorkRecords';

/**
 * The kinds "record" and "own-business" have no entry among these selections; WorkRecords unfolds
 * a record itself. Work and Records share one component.
 */
export const networkScreens: RoomScreens = {
  pages: {
    'bn Home': KelboNetworkHome,
    'bn Discover': Discover,
    'bn Opportunities': Opportunities,
    'bn Networks': Networks,
    'bn Marketplace': Marketplace,
    'bn Alerts': Alerts,
    'cr Home': ClientsHome,
    'cr Relations': Relations,
    'cr Enquiries': Enquiries,
    'cr Work': WorkRecords,
    'cr Records': WorkRecords,
    'cr Finance': Finance,
  },
  selections: { profile: BusinessProfile, enquire: EnquiryForm, 'enquiry-thread': Conversation },
  caseSections: [KelboCaseHandover],
  // The promise is dropped on purpose: begin returns at once and does not wait for the notified
  // item to open.
  begin: (desk) => void openNotified(desk),
};

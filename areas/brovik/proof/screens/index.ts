/*
 * Gathers the screens about proof into one object by which the workspace can place them. Sections
 * name their place, and `isShown` limits the client's rating to completed jobs. Two sections share
 * 'return', with the case listed before the return itself.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { isCompletedJob } from '../ratings';
import { OrderCase } from './BusinessCase';
import { DisputeCaseModal } from './DisputeCase';
import { Handover } from './Handover';
import { ClientRating, Rating, RatingMark } from './Rating';
import { ReportProblemModal } from './ReportProblem';
import { OrderResolution } from './Resolution';
import { OrderReturn } from './Returns';

export const proofScreens: RoomScreens = {
  orderSections: [
    { place: 'details', isShown: isCompletedJob, Section: ClientRating },
    { place: 'handover', Section: Handover },
    { place: 'return', Section: OrderCase },
    { place: 'return', Section: OrderReturn },
  ],
  clientOrderSections: [OrderResolution, Rating],
  clientOrderMark: RatingMark,
  sheets: [ReportProblemModal, DisputeCaseModal],
};

import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { BusinessCase } from './BusinessCase';
import { DisputeCaseModal } from './DisputeCase';
import { Handover } from './Handover';
import { Rating, RatingMark } from './Rating';
import { ReportProblemModal } from './ReportProblem';
import { Resolution } from './Resolution';
import { BusinessReturn } from './Returns';

export const proofScreens: RoomScreens = {
  orderSections: [
    { place: 'handover', Section: Handover },
    { place: 'return', Section: BusinessCase },
    { place: 'return', Section: BusinessReturn },
  ],
  clientOrderSections: [Resolution, Rating],
  clientOrderMark: RatingMark,
  sheets: [ReportProblemModal, DisputeCaseModal],
};

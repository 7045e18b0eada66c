/*
 * Ties the request rooms to their screens: the client's form under individual, the details of one
 * request under details.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { ServiceRequestScreen } from './form/ServiceRequestScreen';
import { RequestDetailsScreen } from './incoming/RequestDetailsScreen';

export const requestsScreens: RoomScreens = {
  individual: { requests: ServiceRequestScreen },
  details: { requestDetail: RequestDetailsScreen },
};

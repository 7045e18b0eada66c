/*
 * Saves a business to the network inside desk.run: through the acting capacity when the desk has
 * one, otherwise as a direct relationship request of type 'save'.
 */
import {
  type KelboBusiness,
  relationshipSave,
  requestRelationship,
} from '@/contract/kelbo/businesses';
import { actInKelboCapacity, kelboRequest } from '../service/kelboService';
import type { Desk } from '../workspace/desk';

export const saveBusinessToNetwork = (desk: Desk, { id }: KelboBusiness) =>
  desk.run(
    () =>
      desk.acting
        ? actInKelboCapacity(desk.acting, relationshipSave, { businessId: id, kind: 'save' })
        : kelboRequest(requestRelationship, { target_business_id: id, relationship_type: 'save' }),
    'Save request recorded.',
  );

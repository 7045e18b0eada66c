/*
 * Decides whether the desk shows its usual content or a registration in its place. A new
 * registration comes first, then the correction of a selected business, then the page of its
 * existing registration. Closing one changes the state these checks read, so the next render picks
 * what to show.
 */
import type { PropsWithChildren } from 'react';
import { useStore } from 'zustand';

import { KELBO_REGISTRATION_ENABLED } from '../../service/kelboService';
import { select } from '../../workspace/desk';
import { getKelboDashboardReviewState } from '../../workspace/reviewState';
import { useDesk, useDeskState } from '../../workspace/screens/useDesk';
import { existingRegistration } from '../existingRegistration';
import { closeOwnBusiness, ownBusinessPanels } from '../ownBusinesses';
import { ExistingRegistrationPage } from './ExistingRegistrationPage';
import { KelboRegistrationWizard } from './wizard/RegistrationWizard';

/** Shows a registration in place of the workspace's content, while one is open. */
export function RegistrationCover({ children }: PropsWithChildren) {
  const desk = useDesk();
  // The panels' state is another one after each navigation.
  useDeskState((now) => now.visit);
  const panels = ownBusinessPanels(desk);
  const isRegistering = useStore(panels, (now) => now.isRegistering);
  const selection = useDeskState((now) => now.selection);
  const businesses = useDeskState((now) => now.ownBusinesses);
  const isMoreOpen = useDeskState((now) => now.isMoreOpen);
  // Comes after all the hooks, since React needs them to run in the same order at each render.
  if (!KELBO_REGISTRATION_ENABLED || isMoreOpen) return children;
  if (isRegistering) {
    return (
      <KelboRegistrationWizard
        onClose={() => {
          panels.setState({ isRegistering: false });
          // A submitted registration is among the applications now.
          void desk.load();
        }}
      />
    );
  }
  if (selection?.kind !== 'own-business') return children;
  const { data, isUpdating = false, correcting } = selection;
  // The value is the id of the draft to correct. Closing selects the same business without it, so
  // the checks below decide what follows.
  if (correcting) {
    return (
      <KelboRegistrationWizard
        draftId={correcting}
        onClose={() => {
          select(desk, { kind: 'own-business', data });
          void desk.load();
        }}
      />
    );
  }
  const business = businesses.find(({ id }) => id === data.id);
  const record = business && existingRegistration(desk.workspace.kelbo.userId, business);
  const isApproved = business && getKelboDashboardReviewState(business) === 'approved';
  // An approved business shows its usual panel unless an update was asked for. Closing that update
  // selects the business again without `isUpdating`, which leads back here and to `children`.
  if (!record || (isApproved && !isUpdating)) return children;
  return (
    <ExistingRegistrationPage
      record={record}
      onClose={() =>
        isUpdating ? select(desk, { kind: 'own-business', data }) : closeOwnBusiness(desk)
      }
    />
  );
}

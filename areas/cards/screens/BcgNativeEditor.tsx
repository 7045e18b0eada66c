import { useLocalSearchParams, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { useAppStore } from '@/store/appStore';
import { EmptyState } from '@/ui/EmptyState';
import { useIsSeen } from '@/ui/IsShown';
import { Screen } from '@/ui/Screen';
import { BCG_AVAILABLE } from '../service/transport';
import { recoverSession } from '../studio/editing';
import { followStudio } from '../studio/followStudio';
import { closeCard, openCard } from '../studio/library';
import { createStudio, type Studio } from '../studio/studio';
import { loadCardFonts } from './canvas/cardFonts';
import { CardEditor } from './editor/CardEditor';
import { Library } from './library/Library';
import { StudioHeader } from './StudioHeader';
import { StudioContext } from './studioContext';

/** Where people keep, make and edit their business cards. */
export function BcgNativeEditor() {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  if (!BCG_AVAILABLE) return <ProtectedNotice />;
  // Another account has cards of its own: nothing of the last one stays.
  return <OwnStudio key={owner} owner={owner} />;
}

function OwnStudio({ owner }: { owner: string }) {
  const [studio] = useState(() => createStudio(owner));
  const isEditing = useStore(studio.store, (state) => state.card !== null);
  useEffect(() => followStudio(studio), [studio]);
  useEffect(() => void loadCardFonts(), []);
  const isSeen = useIsSeen();
  useEffect(() => {
    // A later page may have changed the card that is open here.
    if (isSeen) void recoverSession(studio);
  }, [studio, isSeen]);
  useCardOfRoute(studio);
  return <StudioContext value={studio}>{isEditing ? <CardEditor /> : <Library />}</StudioContext>;
}

/**
 * Opens the card that the way here names, or the library if that is empty. It counts once: afterwards
 * the person may well go on to another one.
 */
function useCardOfRoute(studio: Studio): void {
  const { cardId } = useLocalSearchParams();
  const router = useRouter();
  const card = useStore(studio.cards.store, ({ rows }) => rows.find(({ id }) => id === cardId));
  const isLibrary = cardId === '';
  useEffect(() => {
    if (!card && !isLibrary) return;
    router.setParams({ cardId: undefined });
    void (card ? openCard(studio, card) : closeCard(studio));
  }, [studio, card, isLibrary, router]);
}

const ProtectedNotice = () => (
  <Screen scrolls={false} header={<StudioHeader />}>
    <EmptyState
      icon="shield-checkmark-outline"
      title="BCG development access protected"
      note="The authenticated BCG HTTPS endpoint is not configured for this build. The editor will not connect to a production service or use mock data."
    />
  </Screen>
);

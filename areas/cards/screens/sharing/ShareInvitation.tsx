/*
 * Previews the invitation picture and sends that same drawing. Once the card's face and, if
 * wanted, the photograph are there, ConfirmedShare lets a person who has agreed go on.
 * shareInvitation then gets a function that captures the mounted artwork through its ref. Until
 * the face has loaded, FacePicture takes the artwork's place.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Svg } from 'react-native-svg';

import type { BcgCardRecord } from '@/contract/cards/records';
import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { radii } from '@/ui/theme';
import type { CardSharing } from '../../sharing/cardSharing';
import { shareInvitation } from '../../sharing/invitation';
import { FacePicture } from '../received/FacePicture';
import type { Face } from '../received/useFace';
import { ConfirmedShare } from './ConfirmedShare';
import { artworkSize, drawArtwork, InvitationArtwork } from './InvitationArtwork';
import { InvitationRecords } from './InvitationRecords';
import { usePhotograph } from './usePhotograph';

interface ShareInvitationProps {
  sharing: CardSharing;
  card: BcgCardRecord;
  face: Face;
}

/** The card inside an invitation to Orvanta, with the person's name and referral code. */
export function ShareInvitation({ sharing, card, face }: ShareInvitationProps) {
  // It is null until InvitationArtwork is mounted, so it is read inside the function given to
  // shareInvitation and not while rendering.
  const artwork = useRef<Svg>(null);
  const user = useAppStore((state) => state.user);
  const [includesPhoto, setIncludesPhoto] = useState(false);
  // With the switch off, the empty address makes usePhotograph answer "", which means initials.
  // Null means that it is still loading: the preview shows initials meanwhile, but isReady stays
  // false, so the picture can't go out before the wanted photograph is settled.
  const photo = usePhotograph(includesPhoto ? (user?.avatar?.trim() ?? '') : '');
  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // each render.
  if (!user) return null;
  return (
    <>
      {face.uri ? (
        <View
          accessible
          accessibilityRole="image"
          accessibilityLabel="Invitation artwork"
          style={styles.artwork}
        >
          <InvitationArtwork
            ref={artwork}
            name={user.name ?? ''}
            referralCode={user.referralCode?.trim() ?? ''}
            photo={photo ?? ''}
            card={face.uri}
          />
        </View>
      ) : (
        <FacePicture card={card} face={face} onTurn={sharing.turn} />
      )}
      <Text variant="caption" color="mutedText">
        Preview of the actual invitation artwork, with your profile identity, saved card and
        referral code.
      </Text>
      <Card padded={false}>
        <SwitchRow
          inset
          title="Include my profile photograph in the invitation"
          note="Optional. Your name, referral code and selected card can be sent without a photograph."
          value={includesPhoto}
          onChange={(value) => {
            setIncludesPhoto(value);
            // What goes out has changed, so an earlier agreement no longer covers it.
            sharing.store.setState({ isConfirmed: false });
          }}
        />
      </Card>
      <ConfirmedShare
        sharing={sharing}
        terms="Invitation Mode (includes my referral code and installation invitation)"
        label="Share Invitation + Card"
        isReady={face.uri !== '' && photo !== null}
        onShare={() =>
          void shareInvitation(sharing, user, card, () => drawArtwork(artwork.current))
        }
      />
      <InvitationRecords key={card.id} card={card} />
    </>
  );
}

/**
 * The proportions are those of the drawing's viewBox, so it fills the view without bands at the
 * edges.
 */
const styles = StyleSheet.create({
  artwork: {
    aspectRatio: artworkSize.width / artworkSize.height,
    overflow: 'hidden',
    borderRadius: radii.medium,
  },
});

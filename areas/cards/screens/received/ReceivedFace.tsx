/*
 * Shows one side of a contact's card and passes its PNG to another app on request. The side held
 * here decides both which picture useFace loads and which one save sends, so turning the card
 * changes the two together. A failed preview reports through face, while a failed save reports
 * through useTask as problem.
 */
import { useState } from 'react';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { type CardSide, otherSide } from '@/contract/cards/document';
import type { BcgContactCard } from '@/contract/cards/records';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { shareFile } from '../../export/shareFile';
import { receivedCardPng } from '../../service/sharing';
import { FacePicture } from './FacePicture';
import { SideSwitch } from './SideSwitch';
import { useFace } from './useFace';

interface ReceivedFaceProps {
  contactId: string;
  card: BcgContactCard;
  /** The words on the button that gives the picture to other apps. */
  saveLabel: string;
}

/** A contact's card. The server draws it, as the pictures on it belong to the contact. */
export function ReceivedFace({ contactId, card, saveLabel }: ReceivedFaceProps) {
  const { version, title } = card;
  const [side, setSide] = useState<CardSide>('front');
  const { isBusy, problem, run } = useTask('The card could not be saved.');
  // The downloader closes over the current contactId and side; useFace decides when it runs, going
  // by card id, version and side.
  const face = useFace(card, side, () => receivedCardPng(contactId, side));

  const save = () =>
    run(async () => {
      // The picture is fetched again because face holds a data address, not the bytes that
      // shareFile is given.
      const content = await receivedCardPng(contactId, side);
      const name = `Orvanta-Contact-Card-${contactId}-${version}-${side}.png`;
      // The message appears when shareFile resolves to something truthy; otherwise save ends
      // without a word.
      if (await shareFile({ name, content, mimeType: 'image/png' }, title)) {
        brovikAlertAlert(
          'Card face saved',
          'This published card image was handed to the app that you chose. Your existing contact was not changed.',
        );
      }
    });

  return (
    <>
      <SideSwitch side={side} onChange={setSide} />
      <FacePicture card={card} face={face} onTurn={() => setSide(otherSide(side))} />
      {problem !== '' && (
        <Text variant="note" color="dangerText">
          {problem}
        </Text>
      )}
      <Button
        compact
        kind="quiet"
        label={saveLabel}
        disabled={!face.uri}
        busy={isBusy}
        onPress={() => void save()}
      />
    </>
  );
}

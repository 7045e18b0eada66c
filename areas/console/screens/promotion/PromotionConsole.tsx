/*
 * Offers a form that promotes somebody by phone number. Both fields read from and write to the
 * store that promotionForm gives for the open page, and the button starts the promotion with that
 * page alone.
 */
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { TextField } from '@/ui/TextField';
import { promoteSuperCommanderByPhone, promotionForm } from '../../promotion/promotion';
import { Block } from '../pieces/Block';
import { NoteCard } from '../pieces/NoteCard';
import { useConsole } from '../useConsole';

export function PromotionConsole() {
  const page = useConsole();
  // The text is kept in this store and not in component state, as the action below is handed no
  // phone number or note. Each setState names one field, and zustand merges it, so typing a note
  // leaves the phone number as it is.
  const form = promotionForm(page);
  const { phone, note } = useStore(form);
  return (
    <Block title="Super Commander Promotion Console">
      <NoteCard
        title="Promote Super Commander"
        notes={[
          'Promote a registered Orvanta phone number to Super Commander. Maximum allowed: 3.',
        ]}
      >
        <TextField
          hidesLabel
          label="Phone number"
          placeholder="Phone number e.g. +234..."
          inputMode="tel"
          value={phone}
          onChangeText={(text) => form.setState({ phone: text })}
        />
        <TextField
          hidesLabel
          label="Promotion note"
          placeholder="Promotion note"
          value={note}
          onChangeText={(text) => form.setState({ note: text })}
        />
        <Button
          compact
          kind="quiet"
          label="PROMOTE SUPER COMMANDER"
          onPress={() => void promoteSuperCommanderByPhone(page)}
        />
      </NoteCard>
    </Block>
  );
}

/*
 * Lets a person tick which contact fields go into a vCard, type their values and hand the finished
 * text to the caller. The ticked names and the typed values live in two separate states, so
 * unticking a field hides its input but keeps what was typed. The button gives both to
 * `buildBcgVCard`, and the text that comes back goes to `onExport`. `useTask` wraps that call and
 * supplies the busy flag and the problem text.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { CheckBox } from '@/ui/forms/CheckBox';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { type BcgVCardContact, buildBcgVCard, type VCardField } from '../export/vCard';

const labels: Record<VCardField, string> = {
  displayName: 'Display name',
  organisation: 'Business name',
  title: 'Professional title',
  phones: 'Phone numbers',
  emails: 'Email addresses',
  website: 'Website',
  address: 'Business address',
  note: 'Other information',
};

/**
 * The order of the keys in `labels` is the order on the screen. The cast is needed because
 * `Object.keys` is typed as plain strings.
 */
const order = Object.keys(labels) as VCardField[];

/** These hold one entry in each line. */
const isList = (field: VCardField) => field === 'phones' || field === 'emails';

interface BcgVCardPanelProps {
  disabled: boolean;
  /** Gets the file's text. What it rejects with is shown here. */
  onExport: (text: string) => Promise<void>;
}

/** A contact file, from nothing but what the person chooses and types. */
export function BcgVCardPanel({ disabled, onExport }: BcgVCardPanelProps) {
  const [contact, setContact] = useState<BcgVCardContact>({ displayName: '' });
  // The display name starts chosen and its box is disabled below, so it stays among the fields.
  const [fields, setFields] = useState<VCardField[]>(['displayName']);
  const { isBusy, problem, run } = useTask('The contact file could not be created.');

  // A newly ticked field goes to the end, so `fields` follows the order of ticking: website, then
  // title, gives displayName, website, title.
  const toggle = (field: VCardField) => () =>
    setFields(
      fields.includes(field) ? fields.filter((other) => other !== field) : [...fields, field],
    );
  // List fields are kept as arrays, one entry per line. Blank lines stay as entries, so a line
  // break just typed is still there when the input joins them again.
  const change = (field: VCardField) => (text: string) =>
    setContact({ ...contact, [field]: isList(field) ? text.split(/\r?\n/) : text });

  // The async wrapper turns an error thrown while building into a rejection, so `run` meets it the
  // same way as a failed export.
  const send = () => run(async () => onExport(buildBcgVCard(contact, fields)));

  return (
    <>
      <Text variant="strong">Export contact as vCard</Text>
      <Text variant="note" color="mutedText">
        You choose exactly which information is exported. Nothing is read automatically from your
        private Orvanta profile or an image of a business card.
      </Text>
      {order.map((field) => {
        const label = labels[field];
        const isChosen = fields.includes(field);
        const isFixed = field === 'displayName';
        return (
          <View key={field}>
            <CheckBox
              label={`Include ${label}`}
              isChecked={isChosen}
              disabled={isFixed}
              onChange={toggle(field)}
            />
            {isChosen && (
              <TextField
                hidesLabel
                label={label}
                accessibilityLabel={`vCard ${label}`}
                placeholder={label}
                multiline={isList(field) || field === 'note'}
                value={[contact[field] ?? ''].flat().join('\n')}
                onChangeText={change(field)}
              />
            )}
          </View>
        );
      })}
      {problem !== '' && (
        <Text variant="note" color="dangerText" accessibilityLiveRegion="polite">
          {problem}
        </Text>
      )}
      <Button
        compact
        label="Create private .vcf contact file"
        accessibilityLabel="Export selected contact fields"
        disabled={disabled}
        busy={isBusy}
        onPress={() => void send()}
      />
    </>
  );
}

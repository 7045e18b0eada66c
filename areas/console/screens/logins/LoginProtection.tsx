/*
 * Lists the steps that protect a login, as fixed rows in one card. Nothing here reads whether a
 * step is switched on or done.
 */
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Block } from '../pieces/Block';

/**
 * The rows appear in this order. Titles also serve as React keys, so they must differ.
 */
const steps: [icon: IconName, title: string, note: string][] = [
  ['mail-outline', 'Email OTP', 'Required for Ridaviv Ozozaz login'],
  ['phone-portrait-outline', 'Orvanta Device Approval', 'This app approves staff login attempts'],
  ['lock-closed-outline', 'TOTP', 'Reserved for higher roles in a later security layer'],
];

export const LoginProtection = () => (
  <Block title="LOGIN PROTECTION">
    <Card padded={false}>
      {steps.map(([icon, title, note], index) => (
        <ListRow
          key={title}
          inset
          separator={index > 0}
          title={title}
          note={note}
          leading={<IconTile icon={icon} />}
        />
      ))}
    </Card>
  </Block>
);

import type { ComponentProps } from 'react';

import { BcgContactDetailsSection } from '@/areas/cards/screens/received/BcgContactDetailsSection';
import { ContactsScreen } from '@/areas/people/screens/ContactsScreen';

const sections = { BusinessCard: BcgContactDetailsSection };

type ContactsProps = Omit<ComponentProps<typeof ContactsScreen>, 'sections'>;

/** The contacts, each with the business card that they share. */
export const ContactsWithCards = (props: ContactsProps) => (
  <ContactsScreen {...props} sections={sections} />
);

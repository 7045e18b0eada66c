/*
 * Renders the contacts screen with a fixed set of section components; callers pass the screen's
 * other props, while the type keeps them from passing sections.
 */
import type { ComponentProps } from 'react';

import { ContactBiography } from '@/areas/biography/screens/contact/ContactBiography';
import { RequesterBiography } from '@/areas/biography/screens/contact/RequesterBiography';
import { BcgContactDetailsSection } from '@/areas/cards/screens/received/BcgContactDetailsSection';
import { ContactsScreen } from '@/areas/people/screens/ContactsScreen';
import type { ContactSections } from '@/areas/people/screens/detail/contactSections';

/**
 * Built once at module level, so the screen receives the same object on each render.
 */
const sections: ContactSections = {
  BusinessCard: BcgContactDetailsSection,
  Biography: ContactBiography,
  RequesterBiography,
};

type ContactsProps = Omit<ComponentProps<typeof ContactsScreen>, 'sections'>;

/** The contacts, each with the business card and the biography that they share. */
export const ContactsWithSections = (props: ContactsProps) => (
  <ContactsScreen {...props} sections={sections} />
);

/** What a template shows until somebody types details of their own. It may not be published. */
export const BCG_SAMPLE_CONTACT = {
  name: 'YOUR NAME',
  role: 'YOUR ROLE / PROFESSION',
  company: 'YOUR COMPANY',
  phone: '+234 YOUR PHONE',
  email: 'you@example.com',
  website: 'www.example.com',
  tagline: 'Connecting people. Building possibilities.',
};

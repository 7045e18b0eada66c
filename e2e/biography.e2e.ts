/*
 * Plays the life of a professional biography between two people. Amara answers the questions,
 * partly without a network, and Chidi confirms one statement on his own phone. She then ticks what
 * may be used, approves the draft and chooses what to show, after which he can read it until she
 * revokes it. The steps build on each other: later checks look for words that `tellWorkingLife`
 * typed, and both phones stay open on the page where the previous step left them.
 */
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { openPhoneWithContacts } from './chats';
import { createPerson, openSection, picturesOf, press, runDevActionAt, see } from './phone';

const app = startApp();
const picture = picturesOf('biography');

/**
 * The question can be just the beginning of the field's name, because a string matches part of an
 * accessible name.
 */
async function tell(phone: Page, question: string, answer: string) {
  await phone.getByRole('textbox', { name: question }).fill(answer);
  await press(phone, 'Continue my story');
}

/**
 * A tap toggles, unlike Playwright's `check()`, so a box that is already ticked would be cleared.
 * Tick each one once.
 */
const tick = (phone: Page, label: string | RegExp) =>
  phone.getByRole('checkbox', { name: label }).tap();

const openOwnProfile = async (phone: Page) => {
  await openSection(phone, 'Profile');
  await press(phone, /^Mirel — Professional Biography/);
};

/** Up to the first job, with a break and some questions without a network. */
async function tellWorkingLife(phone: Page) {
  // Expects the person's own biography page, and ends back there with one job told.
  await press(phone, 'Start My Story');
  await picture(phone, 'welcome');
  await press(phone, 'Build My Professional Identity');
  await picture(phone, 'text-question');
  await tell(phone, 'How would you like', 'Mrs Amara Nwosu');
  await tell(phone, 'What is your preferred', 'Mrs Nwosu');
  // Cuts off the phone's whole browser context. The following answers have to be kept on the
  // phone, and the questions must go on regardless.
  await phone.context().setOffline(true);
  await press(phone, 'Female');
  await see(phone, /it will retry when/);
  await see(phone, 'Primary portrait');
  await picture(phone, 'photos-offline');
  await press(phone, 'Continue with these images');
  await press(phone, 'Work experience');
  await press(phone, 'Fashion & Tailoring');
  // Looks for the button inside the alert. As a part of a name, “OK” also fits “Bespoke
  // tailoring”, because the case is ignored.
  await phone.getByRole('alert').getByRole('button', { name: 'OK' }).tap();
  await press(phone, 'Save & continue later');
  await see(phone, 'Saved on this phone only');
  await phone.getByRole('alert').getByRole('button', { name: 'OK' }).tap();
  await phone.context().setOffline(false);

  await press(phone, 'Start My Story');
  await see(phone, 'Welcome back');
  // This answer was given without a network, so seeing it here shows that it outlived the break.
  await see(phone, 'Work experience');
  await picture(phone, 'resume');
  await press(phone, 'Continue Now');
  // Pressed a second time: offline it led to an alert, so the story resumes at this question.
  await press(phone, 'Fashion & Tailoring');
  await press(phone, 'Bespoke tailoring');
  // Going back must return to the question just answered, which then takes the same answer again.
  await press(phone, 'Back');
  await press(phone, 'Bespoke tailoring');
  // The number of skips must equal the number of questions up to the one that offers “Continue
  // without adding one”. Adjust it when questions are added or removed there.
  for (let skipped = 0; skipped < 4; skipped += 1) await press(phone, 'Skip this question');
  await press(phone, 'Continue without adding one');
  await see(phone, 'What kind of experience');
  await picture(phone, 'choices');
  await press(phone, 'My own business / trade');
  await tell(phone, 'Where did you do', 'Nwosu Bespoke, Surulere');
  await tell(phone, 'What role', 'Master Tailor');
  await tell(phone, 'When did you', '2014–2021');
  await tell(phone, 'What did you actually', 'I cut every agbada myself');
  await press(phone, 'Save & continue later');
}

/**
 * Joins the answers about role and place: “Master Tailor” and “Nwosu Bespoke, Surulere”. It serves
 * as visible text, as part of a button's name and as a pattern, so it must change together with
 * those answers.
 */
const job = 'Master Tailor at Nwosu Bespoke, Surulere.';

test('a working life is told, confirmed by a friend, approved and shown to a contact', async () => {
  const amara = await createPerson(app.address, 'Amara Nwosu');
  const chidi = await createPerson(app.address, 'Chidi Eze');
  await runDevActionAt(app.address, 'people/connect', amara.id, chidi.id);
  await runDevActionAt(app.address, 'verification/vouch', amara.id);
  const phone = await openPhoneWithContacts(app, amara, [chidi], { width: 360 });
  const chidis = await openPhoneWithContacts(app, chidi, [amara]);

  await openOwnProfile(phone);
  await tellWorkingLife(phone);
  await see(phone, job);
  await picture(phone, 'profile');

  await press(phone, `Invite contacts to confirm: ${job}`);
  await picture(phone, 'invite');
  await press(phone, 'Invite Chidi Eze');
  await see(phone, 'Chidi Eze can now confirm');
  await phone.getByRole('alert').getByRole('button', { name: 'OK' }).tap();
  // He passes over the notification, and finds the question again.
  await press(chidis, 'Manage Contacts');
  // Fits “Online Amara Nwosu” as well as “Offline Amara Nwosu”, but not the notification, where
  // other words surround her name.
  await press(chidis, /line Amara Nwosu/);
  await see(chidis, 'Amara Nwosu asks whether this is true');
  await picture(chidis, 'asked');
  await press(chidis, new RegExp(`^${job}`));
  await see(chidis, 'Do you personally know this to be true?');
  await picture(chidis, 'attestation');
  await press(chidis, 'Yes, I know this');
  await press(chidis, 'Done');
  await press(phone, 'Back');
  await see(phone, '1 of 3');

  await press(phone, 'Review My Professional Story');
  // One claim each for the field, the skill and the job that were told above.
  for (const claim of [/My professional field/, /Bespoke tailoring is part/, /Master Tailor/]) {
    await tick(phone, claim);
  }
  await tick(phone, /I permit Orvanta/);
  await picture(phone, 'composer');
  await press(phone, 'Generate my biography draft');
  // The sentence typed for the last question must reach the draft word for word.
  await see(phone, /I cut every agbada myself/);
  await tick(phone, /I have reviewed this exact/);
  await picture(phone, 'draft');
  await press(phone, 'Approve This Professional Story');
  await see(phone, /^You have approved this story. Now choose/);
  await picture(phone, 'approved');
  for (const label of ['Share my display name', 'Professional introduction', 'Career journey']) {
    await tick(phone, label);
  }
  await press(phone, 'Save my presentation choices');
  await see(phone, 'Saved for this approved biography version');
  await press(phone, 'Read full biography');
  await picture(phone, 'presentation');

  // Chidi's phone is still on Amara's page. The refresh comes after she has saved her choices, as
  // the approval alone doesn't settle what he may see.
  await press(chidis, 'Refresh professional biography');
  await see(chidis, 'Owner-approved published version');
  await press(chidis, 'Read Full Biography');
  await see(chidis, /I cut every agbada myself/);
  await picture(chidis, 'contact');

  await press(phone, 'Revoke all biography permissions');
  await picture(phone, 'revoke');
  // Confirms the question that the longer button opened.
  await press(phone, 'Revoke');
  await see(phone, 'Approve a professional biography first.');
  // He has the biography on his screen at this point, so it must disappear with the refresh.
  await press(chidis, 'Refresh professional biography');
  await see(chidis, 'No authorized professional biography available');
});

/**
 * Holds the wording of the licence agreement as plain data: four separate texts and an ordered
 * list of 28 numbered sections. Nothing is computed here, and acceptance is recorded in eula.ts.
 * That record depends on ORVANTA_EULA_VERSION and not on these words, so an edit here alone does
 * not ask anyone for consent again. A change that matters therefore needs a new version there as
 * well.
 */
interface EulaSection {
  /** Begins with the section's number, and is unique. */
  title: string;
  /**
   * Each entry is one paragraph, and each section has at least one. Sections 6, 8 and 10 have two,
   * the others a single one. Where bullets follow, the paragraph ends in an open sentence with a
   * colon, such as “You may not:” in section 2 or “do not:” in section 5, so the bullets have to
   * be shown after the paragraphs to make sense.
   */
  paragraphs: string[];
  /**
   * Present just in sections 2 and 5; code that shows a section has to cope with its absence. Each
   * bullet finishes the sentence left open by the paragraph, which is why bullets start in lower
   * case, end with a semicolon and close with a full stop on the last one. Both lists name what is
   * forbidden, so a bullet worded as a permission would turn its meaning round. When one is added
   * at the end, the full stop moves with it.
   */
  bullets?: string[];
}

/**
 * Quotes the label “Accept & Continue”, as eulaAcceptance does too. If the button that gives
 * consent is renamed, both texts have to change with it, or the agreement points to a choice that
 * the reader can't find. The consent is worded for one device, so accepting on one phone says
 * nothing about another.
 */
export const eulaIntroduction =
  'Please read this agreement to the end. By choosing “Accept & Continue” you agree to be bound by it on this device.';

/**
 * Names the two parties. The sections speak of “we” and “us” without saying again who that is, and
 * mean the makers of Orvanta introduced here; “you” is the reader. The sections lean on this text,
 * so it belongs before them wherever the agreement is shown.
 */
export const eulaLead =
  'This agreement is between you and the makers of Orvanta. It sets out what you may expect of the app, and what the app expects of you.';

/**
 * States the alternative to accepting, and covers the agreement as a whole: there is no way to
 * accept some sections and refuse others. This differs from the device permissions in section 8,
 * which a person may refuse one by one and still use the rest of the app.
 */
export const eulaNotice =
  'If you do not agree with these terms, do not accept them and do not use the app.';

/**
 * Written in the first person, unlike the other texts, because it is the statement that the person
 * makes by pressing the button. It also says that the Privacy Policy could be read before
 * accepting. For that to be true, the policy has to be within reach before the button is pressed;
 * section 28 tells the reader that it opens from the top of the page.
 */
export const eulaAcceptance =
  'By choosing “Accept & Continue” I confirm that I have read this agreement, that I accept it, and that I was able to read the Orvanta Privacy Policy before accepting.';

/**
 * The order of the array is the order of the agreement. The numbers are typed into the titles and
 * not derived from the position: index 0 holds “1.” and index 27 holds “28.”. A section inserted
 * in the middle means renumbering all titles after it, to keep them unique and in sequence. No
 * section refers to another by its number, so the titles are all that has to change. Some
 * sentences promise behaviour of the app, such as section 14, which says that people are asked
 * again after a change that matters; such a sentence and the code have to change together.
 */
export const ORVANTA_EULA_SECTIONS: EulaSection[] = [
  {
    title: '1. The Orvanta Service',
    paragraphs: [
      'Orvanta lets you exchange encrypted messages, place voice and video calls, keep a wallet, prove who you are, and use business services that you choose to open or install. It is made for people and businesses in Nigeria first; some parts may not work elsewhere.',
    ],
  },
  {
    title: '2. Licence to Use Orvanta',
    paragraphs: [
      'You receive a personal licence to use the app on devices that you own or control. It costs nothing, and it ends when this agreement ends. You may not:',
    ],
    bullets: [
      'copy, sell or rent out the app;',
      'take it apart to get around the way it protects people, except where the law allows it;',
      'use it to reach people who have blocked you;',
      'pass your licence on to somebody else.',
    ],
  },
  {
    title: '3. Account Registration',
    paragraphs: [
      'You register with a phone number that is yours, and we verify it. Give your real name where the app asks for it, keep your details up to date, and do not register in the name of a person or business that has not asked you to.',
    ],
  },
  {
    title: '4. Account and Device Security',
    paragraphs: [
      'Keep your phone locked, and share your account key, codes and wallet PIN with nobody; we never ask for them in a chat or a call. You answer for what is done with your account until you tell us that somebody else has got hold of it. If you lose your phone and your account key, we may be unable to bring back your messages.',
    ],
  },
  {
    title: '5. Communications',
    paragraphs: [
      'The words of your chats are encrypted on your phone, and only the people in the chat can read them. They can also keep, copy and pass on what you send. When you write to others, do not:',
    ],
    bullets: [
      'threaten, harass or deceive anyone;',
      'send advertising to people who have not asked for it;',
      'pretend to be another person or business;',
      'share private information about others without their consent.',
    ],
  },
  {
    title: '6. Audio and Video Calling',
    paragraphs: [
      'Calls travel over your internet connection. Your network provider may charge you for the data, and the quality depends on both connections. Ask everybody in the call before you record it.',
      'Orvanta does not replace your phone line. You cannot reach the police, an ambulance or the fire service with it: dial 112 with your phone’s own dialler.',
    ],
  },
  {
    title: '7. Notifications and Background Services',
    paragraphs: [
      'To ring for a call and to tell you about messages, the app runs in the background and receives notifications. This uses some battery and data. You can change or switch off notifications in the settings, but you may then miss calls and messages.',
    ],
  },
  {
    title: '8. Device Permissions',
    paragraphs: [
      'The app asks for the camera, microphone, photos, files, location or notifications when a feature needs them, and uses them for that feature.',
      'You may refuse, or take a permission back later in your phone’s settings. What depends on it will then not work; the rest of the app will.',
    ],
  },
  {
    title: '9. User Content',
    paragraphs: [
      'What you write, record and upload stays yours. You allow us to store it, to deliver it and to show it to the people whom you chose, for as long as that is needed to run the service. Make sure that you have the right to share what you share.',
    ],
  },
  {
    title: '10. Privacy and Data Protection',
    paragraphs: [
      'The Orvanta Privacy Policy says which personal data we use, why, and for how long. We handle it under the Nigeria Data Protection Act and the other data protection laws that apply to you.',
      'You may ask for a copy of your data, have it corrected, or have it deleted. You may also complain to the Nigeria Data Protection Commission.',
    ],
  },
  {
    title: '11. Contacts and Address Book Information',
    paragraphs: [
      'People become your contacts when one of you asks and the other accepts. If you search for somebody by phone number, we use that number to find their account. Only enter the numbers of people who would not mind.',
    ],
  },
  {
    title: '12. Paid Features and Subscriptions',
    paragraphs: [
      'Messages and calls between Orvanta users are free of charge, apart from your data. Where something costs money, such as a withdrawal from the wallet, you see the price and the fees before you confirm. A confirmed payment is final unless the law or the terms shown with it give you the right to your money back.',
    ],
  },
  {
    title: '13. Third-Party Services',
    paragraphs: [
      'Some features rely on other companies, among them payment providers, banks, identity services, and the cloud storage that you choose for backups. Their own terms apply to their part. We choose them with care, but we do not control them.',
    ],
  },
  {
    title: '14. Updates and Changes',
    paragraphs: [
      'We improve the app, and may add, change or remove features. Some updates are needed for your security, and older versions may stop working. When this agreement changes in a way that matters, the app shows you the new version and asks you again before you go on.',
    ],
  },
  {
    title: '15. Acceptable Use',
    paragraphs: [
      'Use Orvanta lawfully and fairly. Do not use it for fraud, for laundering money, for stolen or forbidden goods, for spreading malware, for content that abuses children, or for anything that puts people in danger. Do not disturb the service or try to reach data that is not meant for you.',
    ],
  },
  {
    title: '16. Suspension and Termination',
    paragraphs: [
      'You can stop using Orvanta and delete your account in the settings at any time. We may limit or close an account that breaks this agreement or the law, or that puts others at risk. Where we can, we tell you the reason first and hear your side. Money in your wallet remains yours, subject to the law.',
    ],
  },
  {
    title: '17. Intellectual Property',
    paragraphs: [
      'The app, its name, its logo and its design belong to us or to those who license them to us. This agreement lets you use them as part of the app and gives you no other right to them.',
    ],
  },
  {
    title: '18. Service Availability',
    paragraphs: [
      'We work to keep Orvanta running day and night, but it can fail, be slow, or pause for maintenance, and it needs a working internet connection. Keep copies of what you cannot afford to lose; the app offers backups.',
    ],
  },
  {
    title: '19. Disclaimer of Warranties',
    paragraphs: [
      'We provide the app as it is. As far as the law allows, we do not promise that it is free of faults or fit for a particular purpose, or that what other users and businesses say is true. The rights that the law gives you as a consumer remain.',
    ],
  },
  {
    title: '20. Limitation of Liability',
    paragraphs: [
      'As far as the law allows, we are not liable for losses that we could not foresee, for lost profit, or for what other users do. Nothing in this agreement limits our liability for fraud, for death or injury that we caused by negligence, or for anything else that the law does not let us limit.',
    ],
  },
  {
    title: '21. Indemnity',
    paragraphs: [
      'If somebody makes a claim against us because you broke this agreement or the law, you cover the reasonable costs that this causes us, to the extent that you are at fault. We tell you about such a claim promptly and let you answer it.',
    ],
  },
  {
    title: '22. Children and Age Requirements',
    paragraphs: [
      'You must be 18 or older to use Orvanta by yourself. Those between 13 and 17 may use messages and calls if a parent or guardian agrees to these terms for them and looks after their use. The wallet, identity verification and the business services are for adults only.',
    ],
  },
  {
    title: '23. Export and Legal Compliance',
    paragraphs: [
      'The app contains encryption, which some countries restrict. You may not use it where that is forbidden, or if sanctions that apply to you or to us rule it out. Follow the laws of the place where you are.',
    ],
  },
  {
    title: '24. Governing Law and Disputes',
    paragraphs: [
      'The laws of the Federal Republic of Nigeria apply to this agreement. Talk to us first: most problems can be solved that way. If we find no solution within 30 days, either of us may go to the Nigerian courts. If you are a consumer elsewhere, you keep the protection and the courts of your home country.',
    ],
  },
  {
    title: '25. Severability',
    paragraphs: [
      'If a court finds that a part of this agreement does not hold, the other parts remain in force.',
    ],
  },
  {
    title: '26. No Waiver',
    paragraphs: [
      'If one of us does not insist on a right at once, that right is not lost and can still be used later.',
    ],
  },
  {
    title: '27. Entire Agreement',
    paragraphs: [
      'This text, together with the terms that you accept for single features, is the whole agreement between you and us about the app. It replaces what was agreed about it before.',
    ],
  },
  {
    title: '28. Contact',
    paragraphs: [
      'For questions about this agreement, or to report a problem, write to us at the address given in the Orvanta Privacy Policy. You can open it from the top of this page, and later from the settings.',
    ],
  },
];

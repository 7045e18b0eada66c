/**
 * Every screen that the app already leads to but that is not built yet. Whoever builds one replaces
 * the file named here and takes its line away. Buttons and parts of screens that are still to come
 * all speak of a "later version": search for these words.
 */
export const laterScreens = {
  BcgInvitationScreen: { file: 'cards/BcgInvitationScreen', title: 'Card invitation' },
  BcgNativeEditor: { file: 'cards/BcgNativeEditor', title: 'Business cards' },
  CallEngineProvider: { file: 'calls/CallEngineProvider', title: 'Calls' },
  CallOverlays: { file: 'calls/CallOverlays', title: 'Call overlays' },
  CallsScreen: { file: 'calls/CallsScreen', title: 'Calls' },
  CofraNative: { file: 'wallet/CofraNative', title: 'Cofra' },
  GroupInvitationScreen: { file: 'groups/GroupInvitationScreen', title: 'Group invitation' },
  GroupSeclusionScreen: { file: 'groups/GroupSeclusionScreen', title: 'Seclusion Discussion' },
  HumanVerificationDocumentsScreen: {
    file: 'verification/HumanVerificationDocumentsScreen',
    title: 'Identity documents',
  },
  HumanVerificationLocationScreen: {
    file: 'verification/HumanVerificationLocationScreen',
    title: 'Location',
  },
  InAppScreen: { file: 'settings/InAppScreen', title: 'Official messages' },
  KelboCreateBusiness: { file: 'kelbo/KelboCreateBusiness', title: 'Business application' },
  Mirel: { file: 'biography/Mirel', title: 'Professional biography' },
  Attestation: { file: 'biography/Attestation', title: 'Confirm a claim' },
  MirelDesignPreview: { file: 'biography/MirelDesignPreview', title: 'Biography design' },
  MirelInvite: { file: 'biography/MirelInvite', title: 'Ask for a confirmation' },
  MirelProfile: { file: 'biography/MirelProfile', title: 'Professional biography' },
  SettingsScreen: { file: 'settings/SettingsScreen', title: 'Settings' },
  StaffInvitationScreen: { file: 'settings/StaffInvitationScreen', title: 'Staff posting' },
  TbanScreen: { file: 'settings/TbanScreen', title: 'Staff code' },
} as const;

export type LaterScreen = keyof typeof laterScreens;

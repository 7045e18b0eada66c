/*
 * Lets a tailor edit the business profile, see it as a card and save it. The sections pass each
 * other nothing: they write to the businessForm slice and read through useEditedBusiness, so an
 * edit in one shows at once in the others and in the preview. Saving is a single action for the
 * whole page and is handed just the workspace, so a value has to be in its state by then. The
 * notice in the same slice carries a message from the Shop ID section up to the banner.
 */
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { pickPortrait } from '@/platform/media/imageLibrary';
import { copyText } from '@/platform/touch/clipboard';
import { keepDraftFile } from '@/store/draftFiles';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Chip } from '@/ui/Chip';
import { ChoiceField } from '@/ui/forms/ChoiceField';
import { FormSection } from '@/ui/forms/FormSection';
import { PhoneField } from '@/ui/forms/PhoneField';
import { PageFooter } from '@/ui/PageFooter';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import {
  getOrvantaPhoneCountryByKey,
  ORVANTA_PHONE_COUNTRIES,
} from '../../../records/people/phoneCountries';
import { workspaceAlert } from '../../alerts';
import { business, businessForm, editBusiness } from '../../business/business';
import { businessCategoryOptions, garmentTypeOptions } from '../../business/choices';
import { normalizeBusinessPhoneLocal } from '../../business/phoneNumber';
import { saveBusinessProfileSettings } from '../../business/saveBusiness';
import { useRoomScreens } from '../roomScreens';
import { useSlice, useWorkspace } from '../useWorkspace';
import { WorkspacePage } from '../WorkspacePage';
import { BusinessCardPreview } from './BusinessCardPreview';
import { useEditedBusiness } from './useEditedBusiness';

/**
 * That is 2,097,152 bytes. The check below uses >, so an image of exactly this size still passes
 * and one byte more is refused.
 */
const maxLogoBytes = 2 * 1024 * 1024;

/**
 * Holds what concerns the page as a whole: going back, saving and the banner. An empty notice
 * means that there is no banner.
 */
export function BusinessSettingsScreen() {
  const workspace = useWorkspace();
  const notice = useSlice(businessForm, (now) => now.notice);
  // Until this is true the button stays disabled and a caption above it says why, so nothing can
  // be saved from here before the profile has arrived.
  const hasLoaded = useSlice(businessForm, (now) => now.hasLoaded);
  const saving = useTask('The business profile could not be saved.');
  // No page has the name 'menu', so SettingsScreen finds none and draws its menu instead. Both the
  // arrow in the header and useBack run this. It leaves the edits in the slice alone.
  const close = () => businessForm.change(workspace, { settingsPage: 'menu' });
  useBack(close);

  const save = () =>
    saving.run(async (isCurrent) => {
      // A save can also end with false instead of an error, and then no success is announced.
      // isCurrent is asked after the wait, so that it answers for the moment when the message
      // would appear and not for the start.
      const isSaved = await saveBusinessProfileSettings(workspace);
      if (isSaved && isCurrent()) {
        workspaceAlert(workspace, 'success', 'Saved', 'Business profile updated successfully.');
      }
    });

  return (
    <View style={styles.fill}>
      <ScreenHeader title="Business Settings" onBack={close} />
      <WorkspacePage>
        {notice !== '' && <Banner kind="info" message={notice} />}
        <Information />
        <Specializations />
        <ShopId />
        <FormSection
          title="Business Card Preview"
          note="This is how your business card will appear to clients"
        >
          <BusinessCardPreview />
        </FormSection>
      </WorkspacePage>
      <PageFooter>
        {!hasLoaded && (
          <Text variant="caption" color="mutedText" style={styles.centred}>
            You can save as soon as your profile has loaded.
          </Text>
        )}
        <Button label="Save Settings" disabled={!hasLoaded} busy={saving.isBusy} onPress={save} />
      </PageFooter>
    </View>
  );
}

/**
 * The fields keep no state of their own: each shows the merged value and hands just its own field
 * to editBusiness. In the phone number, zeros are dropped only at the beginning, while typing:
 * "0803" becomes "803", but "8003" stays. A chosen category is written twice, as the single value
 * and as a list that holds nothing else.
 */
function Information() {
  const workspace = useWorkspace();
  const now = useEditedBusiness();
  // Found anew on each drawing from the stored key. While onCountry runs this is therefore still
  // the country before the switch, and its dial code is the one to clean the number with. Key and
  // number then change in one edit, so they don't get out of step.
  const country = getOrvantaPhoneCountryByKey(now.businessCountry);
  return (
    <>
      <Logo />
      <TextField
        label="Business Name"
        placeholder="Business / Tailor shop name"
        value={now.businessName}
        onChangeText={(businessName) => editBusiness(workspace, { businessName })}
      />
      <TextField
        multiline
        label="Business Address"
        placeholder="Street, City, State, Country"
        value={now.businessAddress}
        onChangeText={(businessAddress) => editBusiness(workspace, { businessAddress })}
      />
      <PhoneField
        label="Business Phone"
        placeholder="Phone number (no leading zero)"
        value={now.businessPhone}
        onChangeText={(text) => editBusiness(workspace, { businessPhone: text.replace(/^0+/, '') })}
        countries={ORVANTA_PHONE_COUNTRIES}
        country={country}
        onCountry={({ key }) =>
          editBusiness(workspace, {
            businessCountry: key,
            // Only the old country's code can still be told from the number.
            businessPhone: normalizeBusinessPhoneLocal(now.businessPhone, country.dial),
          })
        }
      />
      <TextField
        label="Business Email"
        placeholder="shop@example.com"
        keyboardType="email-address"
        autoCapitalize="none"
        value={now.businessEmail}
        onChangeText={(businessEmail) => editBusiness(workspace, { businessEmail })}
      />
      <ChoiceField
        label="Business Category"
        placeholder="Select category"
        choices={withChosen(now.businessCategory).map((name) => ({ value: name, label: name }))}
        chosen={now.businessCategory}
        onChoose={(businessCategory) =>
          editBusiness(workspace, { businessCategory, businessCategories: [businessCategory] })
        }
      />
    </>
  );
}

/** Businesses begin with a category that isn't offered. */
const withChosen = (chosen: string) =>
  chosen && !businessCategoryOptions.includes(chosen)
    ? [chosen, ...businessCategoryOptions]
    : businessCategoryOptions;

/**
 * Shows the picked image if there is one, otherwise the stored logo, and lets the person pick
 * another.
 */
function Logo() {
  const workspace = useWorkspace();
  const { businessName, logoUri } = useEditedBusiness();

  // The order matters: the size is checked before the file is kept, so an image that is refused
  // leaves neither a draft nor a change in the form. Closing the library without a choice ends
  // quietly.
  async function pick() {
    // Errors have to be caught in here, because onPress drops the promise with void and nobody
    // else would handle a rejection.
    try {
      const picked = await pickPortrait('library', true);
      if (!picked) return;
      // An image that comes without a size counts as 0 bytes and passes.
      if ((picked.size ?? 0) > maxLogoBytes) {
        workspaceAlert(workspace, 'info', 'Too large', 'Please choose an image under 2MB.');
        return;
      }
      // The file is kept first and the form changes afterwards. If keeping it fails, the logo
      // shown until then stays. Once set, useEditedBusiness gives this logo to the avatar here and
      // to the one on the card.
      businessForm.change(workspace, { logo: await keepDraftFile(picked) });
    } catch {
      workspaceAlert(workspace, 'error', 'Error', 'Could not open photo library.');
    }
  }

  return (
    <View style={styles.logo}>
      <Avatar name={businessName} icon="storefront-outline" uri={logoUri} size={72} />
      <View style={styles.words}>
        <Text variant="strong" numberOfLines={2}>
          {businessName || 'Your Tailor Shop'}
        </Text>
        <Text variant="caption" color="mutedText">
          Square PNG or JPG · Max 2MB
        </Text>
      </View>
      <Button compact kind="quiet" label="Upload Logo" onPress={() => void pick()} />
    </View>
  );
}

/**
 * Offers the garment types as chips, of which several can be selected. A stored name that isn't
 * among the options has no chip, but it stays in the list when others are switched.
 */
function Specializations() {
  const workspace = useWorkspace();
  const { garmentSpecializations: chosen } = useEditedBusiness();
  // Makes a new list each time, since the present one belongs to the store and mustn't be altered
  // in place. The order is that of choosing: from [A, B], switching A gives [B], and switching it
  // again gives [B, A].
  const toggle = (name: string) =>
    editBusiness(workspace, {
      garmentSpecializations: chosen.includes(name)
        ? chosen.filter((other) => other !== name)
        : [...chosen, name],
    });
  return (
    <FormSection
      title="Garment Specializations"
      note="Select the garment types your business makes."
    >
      <View style={styles.chips}>
        {garmentTypeOptions.map((name) => (
          <Chip
            key={name}
            isMultiple
            label={name}
            selected={chosen.includes(name)}
            onPress={() => toggle(name)}
          />
        ))}
      </View>
    </FormSection>
  );
}

/**
 * Shows the ID with its actions or, while it is empty, a hint on how to get one.
 */
function ShopId() {
  const workspace = useWorkspace();
  const rooms = useRoomScreens();
  // Read from the stored business and not from the edited one, as the ID isn't a field of the
  // form.
  const shopId = useSlice(business, (now) => now.stableShopId);
  // The first room that brings shopIdActions wins, and those of later rooms are ignored. The
  // capital letter is needed for JSX to take the variable as a component.
  const Actions = rooms.find(({ shopIdActions }) => shopIdActions)?.shopIdActions;

  async function copy() {
    // Turns a rejection into false, so that both outcomes go on to the notice below and copy
    // doesn't fail when the clipboard does.
    const isCopied = await copyText(shopId).then(
      () => true,
      () => false,
    );
    // The text names the ID in both cases, so it can also be read from the banner and copied by
    // hand. The notice stays in the slice until something replaces it.
    businessForm.change(workspace, {
      notice: isCopied
        ? `Shop ID copied: ${shopId}`
        : `Shop ID ready: ${shopId}. Clipboard unavailable, copy manually.`,
    });
  }

  return (
    <FormSection
      title="Your Shop ID"
      note="Clients search this ID to find your business inside Orvanta"
    >
      <Card style={styles.shopId}>
        {shopId ? (
          <>
            <Text variant="figure" selectable numberOfLines={1} adjustsFontSizeToFit>
              {shopId}
            </Text>
            <Button compact kind="quiet" label="Copy Shop ID" onPress={() => void copy()} />
            {Actions && <Actions />}
          </>
        ) : (
          <Text color="mutedText">You get it when you save your settings.</Text>
        )}
      </Card>
    </FormSection>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  centred: { textAlign: 'center' },
  logo: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.snug },
  // With less, the button goes below.
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 150 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
  shopId: { gap: spacing.snug },
});

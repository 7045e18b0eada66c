/*
 * Draws the invitation as one SVG and turns that drawing into PNG bytes. InvitationArtwork lays
 * out name, photograph or initials, card picture and referral code in fixed units, with smaller
 * type for long texts. Its ref gives the caller the Svg that drawArtwork needs, so the drawing has
 * to be mounted before it can be captured.
 */
import type { Ref } from 'react';
import { Circle, ClipPath, Defs, G, Image, Rect, Svg, Text } from 'react-native-svg';

import { withDeadline } from '@/base/async';
import { ORVANTA_INVITE_HOST } from '@/config/environment';
import { fromBase64 } from '../../service/images';

/** In the drawing's own units, which are also the pixels of the picture that is sent. */
export const artworkSize = { width: 1050, height: 1180 };

interface ArtworkProps {
  ref: Ref<Svg>;
  name: string;
  referralCode: string;
  /** Addresses that hold the pictures themselves; "" for the initials in place of a photograph. */
  photo: string;
  card: string;
}

/** The picture that invites somebody. It looks the same whatever the phone is set to. */
export function InvitationArtwork({ ref, name, referralCode, photo, card }: ArtworkProps) {
  // An empty name becomes "Orvanta user". The cut at 45 characters feeds the font size below,
  // while the drawing itself shows the first 35.
  const shownName = (name || 'Orvanta user').trim().slice(0, 45);
  const [first = '', second = ''] = shownName.split(/\s+/);
  // Spreading splits by code point, so a character stored as two UTF-16 units is not cut in half.
  // "jane doe" gives "JD", and "jane" gives "J".
  const initials = (
    [...first].slice(0, 1).join('') + [...second].slice(0, 1).join('')
  ).toUpperCase();
  // The size stays at 43 up to 30 characters and then shrinks: 45 characters give 870 / 45 × 1.5 =
  // 29. The inner Math.max keeps the divisor at 1 or more.
  const nameSize = Math.max(23, Math.min(43, (870 / Math.max(shownName.length, 1)) * 1.5));
  // Codes of up to 30 characters get size 42, one of 40 gets 1300 / 40 = 32.5, and from 65
  // characters on the size stays at 20.
  const codeSize = Math.max(20, Math.min(42, 1300 / Math.max(referralCode.length, 1)));
  return (
    <Svg ref={ref} width="100%" height="100%" viewBox="0 0 1050 1180">
      <Defs>
        <ClipPath id="bcgInviteAvatarClip">
          <Circle cx={145} cy={150} r={72} />
        </ClipPath>
      </Defs>
      <G fontFamily="sans-serif">
        <Rect width={1050} height={1180} fill="#080F1E" />
        <Rect width={1050} height={22} fill="#64FFDA" />
        <Circle cx={145} cy={150} r={76} fill="#64FFDA" />
        <Circle cx={145} cy={150} r={72} fill="#102841" />
        {photo ? (
          <Image
            x={73}
            y={78}
            width={144}
            height={144}
            href={photo}
            preserveAspectRatio="xMidYMid slice"
            clipPath="url(#bcgInviteAvatarClip)"
          />
        ) : (
          <Text x={145} y={168} textAnchor="middle" fill="#FFFFFF" fontSize={53} fontWeight="bold">
            {initials}
          </Text>
        )}
        <Text x={252} y={128} fill="#64FFDA" fontSize={29} fontWeight="bold">
          ORVANTA INVITATION
        </Text>
        <Text x={252} y={183} fill="#FFFFFF" fontSize={nameSize} fontWeight="bold">
          {shownName.slice(0, 35)}
        </Text>
        <Text x={80} y={273} fill="#B8C5D6" fontSize={32}>
          Join me in Orvanta and let&apos;s do business genuinely.
        </Text>
        <Rect x={63} y={310} width={924} height={538} rx={26} fill="#13243A" />
        <Image
          x={82}
          y={329}
          width={886}
          height={500}
          href={card}
          preserveAspectRatio="xMidYMid meet"
        />
        <Rect x={70} y={875} width={910} height={130} rx={24} fill="#103733" />
        <Text x={100} y={923} fill="#9CDACF" fontSize={25} fontWeight="bold">
          MY REFERRAL CODE
        </Text>
        <Text x={100} y={980} fill="#FFFFFF" fontSize={codeSize} fontWeight="bold">
          {referralCode || 'Not assigned'}
        </Text>
        <Text x={85} y={1061} fill="#FFFFFF" fontSize={32} fontWeight="bold">
          Looking forward to seeing you here.
        </Text>
        <Text x={85} y={1125} fill="#64FFDA" fontSize={26}>
          {`Install / Join: ${ORVANTA_INVITE_HOST}/invite`}
        </Text>
        <Text x={85} y={1156} fill="#A0B3C6" fontSize={20}>
          Use the referral link accompanying this card.
        </Text>
      </G>
    </Svg>
  );
}

/** The drawing as a PNG. */
export async function drawArtwork(artwork: Svg | null): Promise<Uint8Array> {
  // The ref is null while no artwork is mounted, for instance before the card picture has loaded.
  if (!artwork) throw new Error('The invitation artwork is not ready yet.');
  // The answer comes through a callback, hence the promise. Passing artworkSize makes the picture
  // 1050 by 1180 whatever size the view has on the screen.
  const drawn = new Promise<string>((resolve) => artwork.toDataURL(resolve, artworkSize));
  // If the callback never came, the promise would stay pending for good, so the wait has a limit.
  return fromBase64(await withDeadline(drawn, 10_000, 'Invitation artwork capture timed out'));
}

import { useImperativeHandle, useRef } from 'react';
import { WebView } from 'react-native-webview';

import type { PageFrameProps } from './PageFrame.types';

/** An origin that doesn't exist, so that no link leads out of the page. */
const origin = 'https://editor.orvanta.invalid';

const isOwnAddress = (address: string) => address === 'about:blank' || address.startsWith(origin);

/** JSON as a script's string: escapes two line ends that JSON allows and scripts don't. */
const quoted = (text: string) =>
  JSON.stringify(text).replaceAll('\u2028', '\\u2028').replaceAll('\u2029', '\\u2029');

/** Runs one of the app's own pages in a web view. It and the app exchange texts. */
export function PageFrame({ ref, html, label, onMessage, onFailure, style }: PageFrameProps) {
  const view = useRef<WebView>(null);
  useImperativeHandle(ref, () => ({
    post: (text) =>
      view.current?.injectJavaScript(
        `window.dispatchEvent(new MessageEvent('message', { data: ${quoted(text)} })); true;`,
      ),
    focus: () => view.current?.requestFocus(),
  }));
  return (
    <WebView
      ref={view}
      accessibilityLabel={label}
      source={{ html, baseUrl: `${origin}/` }}
      originWhitelist={[origin, 'about:blank']}
      onShouldStartLoadWithRequest={({ url }) => isOwnAddress(url)}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data)}
      onError={({ nativeEvent }) =>
        onFailure(nativeEvent.description || 'Rich editor failed to load')
      }
      onHttpError={({ nativeEvent }) =>
        onFailure(`Rich editor HTTP failure ${nativeEvent.statusCode || ''}`.trimEnd())
      }
      onRenderProcessGone={() => onFailure('Rich editor renderer stopped')}
      javaScriptEnabled
      domStorageEnabled={false}
      allowFileAccess={false}
      allowUniversalAccessFromFileURLs={false}
      mixedContentMode="never"
      setSupportMultipleWindows={false}
      scrollEnabled={false}
      overScrollMode="never"
      showsVerticalScrollIndicator={false}
      showsHorizontalScrollIndicator={false}
      hideKeyboardAccessoryView
      style={[{ backgroundColor: 'transparent' }, style]}
    />
  );
}

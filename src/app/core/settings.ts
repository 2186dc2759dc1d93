/**
 * What a deployment sets. These values are for the stand-in server, which also serves the app.
 * An empty value switches its feature off.
 */
export const settings = {
  /** The preset server, used until the user chooses another, and a second one that only stored choices name. */
  server: location.origin,
  server2: '',
  /** 32 characters, the key of the sign-in's password encryption; the server holds the same. */
  loginKey: '0123456789abcdef0123456789abcdef',
  /** The push node: notifications and chat. */
  pushNode: `${location.origin}/push`,
  /** HTTP Basic credentials (name:password) of the device registration and of the chat's read receipts. */
  registrationCredential: 'mobile:registration',
  receiptCredential: 'mobile:receipts',
  /** The token that opens the socket. */
  socketToken: 'stand-in-socket-token',
  /** The pages that explain the privacy policy, to readers of Chinese and to all others. */
  privacyPolicy: { chinese: '', other: '' },
  /** Where users write to for help. */
  support: { address: 'support@factory.example', subject: 'Mobile app' },
  /** The entry in the public register that a Chinese app has to name, and the register's page. */
  filing: { text: '', address: '' },
  /** Where the maker publishes the newest version. */
  versionEndpoint: '',
  /** A survey shown on the home tab until its end date "YYYY-MM-DD". */
  survey: { address: '', end: '' },
};

/** The privacy policy in the language nearest to the user's; '' when the deployment names none. */
export const privacyPolicy = (language: string): string =>
  ['cn', 'hk'].includes(language) ? settings.privacyPolicy.chinese : settings.privacyPolicy.other;

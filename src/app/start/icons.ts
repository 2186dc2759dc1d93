import { addIcons } from 'ionicons';
import {
  checkmarkCircleOutline,
  chevronForwardOutline,
  close,
  eyeOffOutline,
  eyeOutline,
  languageOutline,
  personOutline,
  settingsOutline,
} from 'ionicons/icons';

/** The few icons that show before anybody is signed in. */
export const registerStartIcons = () =>
  addIcons({
    checkmarkCircleOutline,
    chevronForwardOutline,
    close,
    eyeOffOutline,
    eyeOutline,
    languageOutline,
    personOutline,
    settingsOutline,
  });

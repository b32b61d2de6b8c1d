import { ApplicationIconColor, ApplicationIconColorScheme } from '../../shared/logo';

const colors = ApplicationIconColor[ApplicationIconColorScheme.Default];

/** Not in the theme's sheet: the host paints the tray and the window's icon with them too, and reads no sheet. */
const LOGO_VARIABLES = {
  '--auth-logo-nerlo-gradient-1': colors.authLogoNerloGradient1,
  '--auth-logo-nerlo-gradient-2': colors.authLogoNerloGradient2,
  '--auth-logo-nerlo-gradient-3': colors.authLogoNerloGradient3,
  '--auth-logo-nerlo-gradient-4': colors.authLogoNerloGradient4,
  '--auth-logo-nerlo-gradient-5': colors.authLogoNerloGradient5,
  '--auth-logo-nerlo-gradient-6': colors.authLogoNerloGradient6,
};

const declarations = Object.entries(LOGO_VARIABLES).map(([name, color]) => `${name}: ${color};`);
const sheet = new CSSStyleSheet();
sheet.replaceSync(`:root { ${declarations.join(' ')} }`);
document.adoptedStyleSheets.push(sheet);

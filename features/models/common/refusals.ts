// What the main process refuses before it sends anything, in the words that it throws. Pages know each case
// by them, and say it in the language of the user.

export const SEVERAL_PROVIDERS =
  'Multiple API providers are configured. Choose one in Settings → Routing.';
export const NO_LOCAL_MODEL =
  'Local model unavailable. Configure a local model in Settings → Routing. No data was sent.';
export const NOT_LOCAL =
  'Local models require a loopback URL (localhost, 127.0.0.1 or ::1). No data was sent.';
export const VISION_OFF =
  'Lecture d’image par un modèle désactivée : aucune image n’a été envoyée (Réglages → Confidentialité).';
export const VISION_HOSTED =
  'L’IA incluse ne lit pas les images : une clé personnelle (BYOK) d’un modèle vision est nécessaire. Aucune image n’a été envoyée.';
export const VISION_LOCAL = 'Le modèle local ne lit pas les images. Aucune image n’a été envoyée.';
/** With the model's name in place of `{{model}}`. */
export const VISION_MODEL =
  'Le modèle {{model}} n’est pas déclaré capable de lire une image. Aucune image n’a été envoyée.';

// New versions of the application.

import type { Texts } from '#contract/texts/languages.ts';

export const UPDATE_TEXTS = {
  'update.title': {
    fr: 'Nouvelle version prête {{version}}',
    en: 'New version ready {{version}}',
    es: 'Nueva versión lista {{version}}',
  },
  'update.toastMeta': {
    fr: 'Clique pour redémarrer et installer',
    en: 'Click to restart and install',
    es: 'Haz clic para reiniciar e instalar',
  },
  'update.restart': { fr: 'Redémarrer', en: 'Restart', es: 'Reiniciar' },
  'update.later': { fr: 'Plus tard', en: 'Later', es: 'Más tarde' },
  'update.installFailed': {
    fr: 'Installation impossible',
    en: 'Cannot install',
    es: 'No se puede instalar',
  },
  'update.blockedTitle': {
    fr: 'Les mises à jour ne pourront pas s’installer',
    en: 'Updates will not be able to install',
    es: 'Las actualizaciones no podrán instalarse',
  },
  'update.blockedDismiss': { fr: 'Compris', en: 'Got it', es: 'Entendido' },
  'update.blocked.notInApplications': {
    fr: 'Orvane ne tourne pas depuis le dossier Applications. Glisse Orvane.app dans Applications, puis relance-le.',
    en: 'Orvane is not running from the Applications folder. Drag Orvane.app into Applications, then launch it again.',
    es: 'Orvane no se ejecuta desde la carpeta Aplicaciones. Arrastra Orvane.app a Aplicaciones y vuelve a abrirlo.',
  },
  'update.blocked.shipitNotSpawned': {
    fr: 'macOS n’a pas lancé l’installateur (ta session est dans un état dégradé). La mise à jour reste téléchargée et sera retentée à la prochaine fermeture d’Orvane. Si elle ne s’applique toujours pas, redémarre ton Mac, ou ferme puis rouvre ta session, et relance-la.',
    en: 'macOS did not launch the installer (your session is in a degraded state). The update stays downloaded and will be retried the next time Orvane quits. If it still does not apply, restart your Mac — or log out and back in — and run it again.',
    es: 'macOS no inició el instalador (tu sesión está en un estado degradado). La actualización queda descargada y se reintentará la próxima vez que se cierre Orvane. Si sigue sin aplicarse, reinicia tu Mac, o cierra la sesión y vuelve a abrirla, e inténtalo de nuevo.',
  },
  'update.blocked.noEffect': {
    fr: 'Le redémarrage n’a pas eu lieu. Vérifie qu’Orvane est installé dans le dossier Applications (et non lancé depuis l’image disque), puis réessaie.',
    en: 'The restart did not happen. Check that Orvane is installed in the Applications folder (not launched from the disk image), then try again.',
    es: 'El reinicio no se produjo. Comprueba que Orvane está instalado en la carpeta Aplicaciones (y no abierto desde la imagen de disco) e inténtalo de nuevo.',
  },
  'update.blocked.generic': {
    fr: 'Orvane n’a pas pu se remplacer. Vérifie qu’il est installé dans le dossier Applications.',
    en: 'Orvane could not replace itself. Check that it is installed in the Applications folder.',
    es: 'Orvane no pudo reemplazarse. Comprueba que está instalado en la carpeta Aplicaciones.',
  },
} as const satisfies Texts;

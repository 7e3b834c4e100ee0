// What moves in the vault and around it today. What cannot be read is left out.

import { localDateIso } from '#base/common/local-date.ts';
import { isNumber, listOf, recordOf } from '#base/common/records.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import { isSameOrUnder } from '#vault/common/paths/entries.ts';
import { isOpenTension, newestTensionsFirst } from '#vault/common/tensions.ts';
import { isUserNotePath } from '#vault/common/young-vault.ts';
import {
  getVaultStructure,
  inboxFolder,
  listFolderIfThere,
  projectsFolder,
} from '#vault/page/structure.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import { yesterdayKey } from '../../common/objectives/objectives.ts';
import type { CalendarEvent, SignalsSnapshot } from '../../common/objectives/prompt.ts';
import { soundStreaks } from '../../common/progress.ts';
import { normalizeDomainActivity } from '../../common/resurface/activity.ts';
import { DAY_MS } from '../../common/rules.ts';
import { isDue } from '../../common/schedule.ts';
import { trackExternalTasksInSr } from '../external-tasks.ts';
import { readReviews } from '../schedule.ts';
import { readDailyObjectives } from './store.ts';

const SR_DEBT = 20;
const QUIET_DAYS = 60;
const TOP_NOTES = 8;
const TOP_PROJECTS = 6;
const TOP_SIGNALS = 3;

/** `countToSort`: the notes that wait in the inbox. */
export async function collectObjectiveSignals(
  countToSort: () => Promise<number>,
  now = Date.now(),
): Promise<SignalsSnapshot> {
  const records = Object.values(readReviews());
  const srDue = records.filter((record) => isDue(record, now)).length;
  const { current, longest } = soundStreaks(readStoredJson<unknown>('STREAKS', null));
  const pending = newestTensionsFirst(readContradictionList().filter(isOpenTension));
  const [notes, inboxCount, longTermObjectives, blindspotClusters, outside] = await Promise.all([
    notesInMotion(now),
    countToSort(),
    getOrvane()
      ?.vault?.readSafe?.('tasks/objectives.md')
      .catch(() => ''),
    quietDomains(now),
    signalsOfConnectors(now),
  ]);
  return {
    ...notes,
    inboxCount,
    srDue,
    srDueLarge: srDue > SR_DEBT,
    streak: current,
    streakBest: longest,
    longTermObjectives: longTermObjectives ?? '',
    yesterdayObjectives: readDailyObjectives(yesterdayKey(new Date(now)))?.objectives ?? [],
    pendingTensions: pending.slice(0, TOP_SIGNALS).map(({ a, b, reason }) => ({ a, b, reason })),
    blindspotClusters,
    ...outside,
  };
}

async function notesInMotion(now: number) {
  const vault = getOrvane()?.vault;
  const structure = await getVaultStructure();
  const [inbox, projects] = [inboxFolder(structure), projectsFolder(structure)];
  const since = now - 7 * DAY_MS;
  const [recent = [], projectFolders = []] = await Promise.all([
    vault?.recentMtimes?.(since, 1000).catch(() => []),
    listFolderIfThere(projects).catch(() => []),
  ]);
  const touched = recent.filter(({ path }) => isUserNotePath(path));
  const projectsInMotion = projectFolders
    .filter(({ isDir }) => isDir)
    .map(({ name }) => {
      const folder = `${projects}/${name}/`;
      return { name, touched7d: touched.filter(({ path }) => path.startsWith(folder)).length };
    })
    .sort((a, b) => b.touched7d - a.touched7d);
  return {
    recent7Count: touched.length,
    topRecentPaths: touched
      .toSorted((a, b) => b.mtime - a.mtime)
      .map(({ path }) => path)
      .filter((path) => !isSameOrUnder(path, inbox))
      .slice(0, TOP_NOTES),
    projectsInMotion: projectsInMotion.slice(0, TOP_PROJECTS),
  };
}

async function quietDomains(now: number): Promise<SignalsSnapshot['blindspotClusters']> {
  try {
    const activity = await getOrvane()?.vault?.domainActivity?.(QUIET_DAYS);
    return normalizeDomainActivity(activity?.domains ?? [], now)
      .filter(({ lastTouchedAt, noteCount }) => {
        return noteCount > 0 && lastTouchedAt <= now - QUIET_DAYS * DAY_MS;
      })
      .sort((a, b) => b.noteCount - a.noteCount)
      .slice(0, TOP_SIGNALS)
      .map(({ cluster, lastTouchedAt, noteCount }) => ({
        cluster,
        noteCount,
        daysSince: Math.floor((now - lastTouchedAt) / DAY_MS),
      }));
  } catch (error) {
    console.warn('[daily-objectives] domainActivity failed:', error);
    return [];
  }
}

/** A connector that is off, or not there at all, has nothing to say. */
async function signalsOfConnectors(now: number) {
  const { connectors, settings } = getOrvane() ?? {};
  const known = await settings?.read?.().catch(() => undefined);
  const hasReminders = known?.connectors.eventkitEnabled === true;
  const [google, eventkit, reminders, mail] = await Promise.all([
    answerOf(connectors?.google?.todayEvents?.()),
    answerOf(hasReminders ? connectors?.eventkit?.todayEvents?.() : undefined),
    answerOf(hasReminders ? connectors?.eventkit?.overdueReminders?.() : undefined),
    answerOf(connectors?.gmail?.recentMessages?.()),
  ]);
  const overdue = listOf(reminders.reminders)
    .map(recordOf)
    .map(({ id, name }) => ({ id: String(id), name: String(name ?? '') }));
  const recentEmails = listOf(mail.messages)
    .map(recordOf)
    .map(({ from, subject, receivedAt, unread }) => ({
      from: String(from ?? ''),
      subject: String(subject ?? ''),
      receivedAt: String(receivedAt ?? ''),
      unread: unread === true,
    }));
  return {
    todayEvents: [...eventsOf(google, 'google'), ...eventsOf(eventkit, 'eventkit')],
    overdueTasks: trackExternalTasksInSr(overdue, 'eventkit', localDateIso(new Date(now))),
    recentEmails,
    unreadEmailCount: isNumber(mail.unreadCount)
      ? mail.unreadCount
      : recentEmails.filter(({ unread }) => unread).length,
  };
}

async function answerOf(asked: Promise<unknown> | undefined): Promise<Record<string, unknown>> {
  const answer = recordOf(await asked?.catch(() => undefined));
  return answer.ok === true ? answer : {};
}

function eventsOf({ events }: Record<string, unknown>, source: CalendarEvent['source']) {
  return listOf(events)
    .map(recordOf)
    .map(({ title, start, allDay }) => ({
      title: String(title ?? ''),
      start: String(start ?? ''),
      allDay: allDay === true,
      source,
    }));
}

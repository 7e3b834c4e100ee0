// The page's one bus: its parts tell each other what happened without knowing each other.

import type { BusTopic, BusTopics } from './bus-topics.ts';

type Listener = (payload: never) => void;

export class EventBus {
  readonly #listeners = new Map<BusTopic, Set<Listener>>();

  /** Returns what unsubscribes. The same function listens once to a topic, however often given. */
  on<Topic extends BusTopic>(
    topic: Topic,
    listener: (payload: BusTopics[Topic]) => void,
  ): () => void {
    let listeners = this.#listeners.get(topic);
    if (!listeners) this.#listeners.set(topic, (listeners = new Set()));
    listeners.add(listener);
    return () => void listeners.delete(listener);
  }

  /** Every listener has run when this returns, those added meanwhile included. */
  emit<Topic extends BusTopic>(topic: Topic, payload: BusTopics[Topic]): void {
    for (const listener of this.#listeners.get(topic) ?? []) {
      try {
        (listener as (payload: BusTopics[Topic]) => void)(payload);
      } catch (error) {
        console.warn(`[event-bus] listener for "${topic}" threw`, error);
      }
    }
  }
}

export const eventBus = new EventBus();

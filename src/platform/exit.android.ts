/*
 * Gives Android a working `exitApp`, by way of React Native's `BackHandler`.
 */
import { BackHandler } from 'react-native';

export const exitApp: (() => void) | null = () => BackHandler.exitApp();
